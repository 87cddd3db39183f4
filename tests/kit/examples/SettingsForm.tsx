/*
 * Puts one field of each kind into a form. Five labels take 80 at the side of their field, and the
 * last stands above it. Only the width is held in state here; the name and the shape start from a
 * default and are kept by their fields.
 */
import { useState } from 'react'

import { ToviOption, ToviSelect } from '#kit/choice/ToviSelect.tsx'
import { ToviSwitch } from '#kit/choice/ToviSwitch.tsx'
import { ToviForm, ToviFormItem } from '#kit/surfaces/ToviForm.tsx'
import { ToviInput } from '#kit/ToviInput.tsx'
import { ToviNumberInput } from '#kit/ToviNumberInput.tsx'
import { ToviSlider } from '#kit/ToviSlider.tsx'
import { ToviTextarea } from '#kit/ToviTextarea.tsx'

export function SettingsForm() {
  // Kept as text, as the number field hands it over. Typing and stepping have separate callbacks,
  // and both must write here or the state would miss one kind of change.
  const [width, setWidth] = useState('120')
  return (
    <ToviForm>
      <ToviFormItem label="名称" labelWidth={80}>
        <ToviInput defaultValue="按钮1" />
      </ToviFormItem>
      <ToviFormItem label="宽度" labelWidth={80}>
        <ToviNumberInput
          defaultValue={width}
          min={0}
          max={360}
          onChange={setWidth}
          onStep={setWidth}
        />
      </ToviFormItem>
      <ToviFormItem label="形状" labelWidth={80}>
        <ToviSelect defaultValue="圆角">
          <ToviOption value="圆角" />
          <ToviOption value="直角" />
        </ToviSelect>
      </ToviFormItem>
      <ToviFormItem label="不透明度" labelWidth={80}>
        <ToviSlider value={80} isShowRightInput />
      </ToviFormItem>
      <ToviFormItem label="可见" labelWidth={80}>
        <ToviSwitch checked />
      </ToviFormItem>
      <ToviFormItem label="说明" align="vertical">
        <ToviTextarea placeholder="告诉大家这个作品怎么玩" maxLength={50} rows={2} />
      </ToviFormItem>
    </ToviForm>
  )
}

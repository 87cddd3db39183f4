import { formatIntlMessage } from '#editor/editor.ts'
import { ToviFormItem } from '#kit/surfaces/ToviForm.tsx'
import type { Position, Size, WidgetRecord } from '#work/records.ts'

import { changeWidget } from '../work/changeWidget.ts'
import { keepPosition, keepSize } from '../work/widgetPlace.ts'
import { NumberField } from './NumberField.tsx'
import { PropertyEditor } from './PropertyEditor.tsx'

/** What every widget on a screen has, whatever its type. */
export function PlaceEditors({ widget }: { widget: WidgetRecord }) {
  const { id, position, size, visible, opacity = 100 } = widget
  const move = (key: keyof Position) => (value: number) =>
    changeWidget(id, 'position', {
      [key]: keepPosition(widget, { ...position, [key]: value })[key],
    })
  const resize = (key: keyof Size) => (value: number) =>
    changeWidget(id, 'size', { [key]: keepSize(widget, { ...size, [key]: value })[key] })
  const number = (label: string, value: number, change: (value: number) => void) => (
    <ToviFormItem label={label}>
      <NumberField value={value} change={change} />
    </ToviFormItem>
  )
  return (
    <>
      <div className="pair">
        {number('X', position.x, move('x'))}
        {number('Y', position.y, move('y'))}
      </div>
      <div className="pair">
        {number('宽', size.width, resize('width'))}
        {number('高', size.height, resize('height'))}
      </div>
      <PropertyEditor
        property={{ key: 'opacity', label: '不透明度', type: 'number', min: 0, max: 100 }}
        value={opacity}
        change={(value) => changeWidget(id, 'opacity', value)}
      />
      <PropertyEditor
        property={{ key: 'visible', label: formatIntlMessage('show'), type: 'boolean' }}
        value={visible}
        change={(value) => changeWidget(id, 'visible', value)}
      />
    </>
  )
}

import { formatIntlMessage } from '#editor/editor.ts'
import type { WidgetRecord } from '#work/records.ts'

import { changeWidget } from '../changeWidget.ts'
import { PropertyEditor } from './PropertyEditor.tsx'

/** What every widget on a screen has, whatever its type. */
export function PlaceEditors({ widget }: { widget: WidgetRecord }) {
  const { id, position, size, visible, opacity = 100 } = widget
  const number = (label: string, value: number, change: (value: unknown) => void) => (
    <PropertyEditor
      property={{ key: label, label, type: 'number' }}
      value={value}
      change={change}
    />
  )
  return (
    <>
      <div className="pair">
        {number('X', position.x, (x) => changeWidget(id, 'position', { x }))}
        {number('Y', position.y, (y) => changeWidget(id, 'position', { y }))}
      </div>
      <div className="pair">
        {number('宽', size.width, (width) => changeWidget(id, 'size', { width }))}
        {number('高', size.height, (height) => changeWidget(id, 'size', { height }))}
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

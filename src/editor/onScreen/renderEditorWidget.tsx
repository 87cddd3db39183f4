import type { ComponentType, ReactNode } from 'react'

import { WidgetBoundary } from '#kit/WidgetBoundary.tsx'
import type { ComponentRecord } from '#work/componentRecords.ts'
import { getComponent } from '#work/componentRegistry.ts'
import type { WidgetRecord } from '#work/records.ts'
import { instancePropsOf, isExtensionType } from '#work/widgetTypeRegistry.ts'
import { SELECTABLE_CLASS_NAME } from '#work/widgetTypes.ts'

import { type OnWidgetChange, type OnWidgetEdit, WidgetFrame } from './WidgetFrame.tsx'

/** What a built-in widget's own component gets. */
type EditorWidgetProps = WidgetRecord & {
  onChange: OnWidgetChange
  onEdit: OnWidgetEdit
  zIndex: number
  selected: boolean
}

interface Options {
  widget: WidgetRecord
  /** Draws a child, too: else its canvas or list viewer does. */
  forceRender?: boolean
  zIndex?: number
}

/** Draws a widget on the editor's stage. */
export function renderEditorWidget({ widget, forceRender, zIndex = 0 }: Options): ReactNode {
  const { id, type, parentId } = widget
  const component = getComponent(type)
  if (!component || (parentId && !forceRender)) return null
  const Component = component.component as ComponentType<EditorWidgetProps> | undefined
  return (
    <WidgetFrame
      key={id}
      widgetId={id}
      widgetType={type}
      render={(onChange, onEdit, selected) => {
        if (isExtensionType(type)) return <ExtensionWidget widget={widget} component={component} />
        return Component && <Component {...widget} {...{ onChange, onEdit, zIndex, selected }} />
      }}
    />
  )
}

interface ExtensionProps {
  widget: WidgetRecord
  component: ComponentRecord
}

function ExtensionWidget({ widget, component }: ExtensionProps) {
  const { id, position, size, visible, opacity } = widget
  if (component.isInvisibleWidget) return null
  return (
    <div
      id={id}
      className={SELECTABLE_CLASS_NAME}
      data-role="WIDGET"
      style={{
        position: 'absolute',
        left: position.x,
        top: position.y,
        width: size.width,
        height: size.height,
        display: visible ? 'block' : 'none',
        ...(opacity !== undefined && { opacity: opacity / 100 }),
      }}
    >
      <div className="tovi-widget-shield" />
      {/* Each drawing makes the author's widget anew, perhaps by a newer version of its code. */}
      <WidgetBoundary drawn={{}}>
        <ExtensionContent widget={widget} component={component} />
      </WidgetBoundary>
    </div>
  )
}

type ExtensionClass = new (props: object) => { render: () => ReactNode }

/** The author's code runs here, inside the boundary. */
function ExtensionContent({ widget, component }: ExtensionProps) {
  const Widget = component.component as ExtensionClass
  return <>{new Widget(instancePropsOf(widget)).render()}</>
}

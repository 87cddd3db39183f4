import * as React from 'react'

import type { WidgetInstanceClass } from './widgetInstances.ts'

/** Another object after each setting of a property. Where there is none, each drawing counts as one. */
export const WidgetProperties = React.createContext<object | undefined>(undefined)

/**
 * React as the code of authors gets it. Components and refs that the code defines while it draws are others each time:
 * React would begin with them anew, and what one has typed, opened or drawn there would be gone. So they stay until a
 * property of the widget is set, as they may have begun with its value.
 */
export function createAuthorsReact(module: { widget?: WidgetInstanceClass }): typeof React {
  /** Codes of components, and whether the widget's code or that of another component has them inside. */
  const components = new Map<string, boolean>()
  function isDefinedAnew(component: unknown): boolean {
    const code = String(component)
    if (!components.has(code)) {
      const { widget } = module
      // An inherited render function isn't inside the class.
      const outer = [widget, widget?.prototype.render, ...components.keys()]
      const isInside = outer.some((one) => String(one).includes(code))
      components.set(code, isInside)
    }
    return components.get(code)!
  }

  function createElement(...args: Parameters<typeof React.createElement>) {
    const element = React.createElement(...args)
    const { type, props } = element
    const isNew =
      typeof type === 'function' && isDefinedAnew(type) && !type.prototype?.isReactComponent
    const hasRef = 'ref' in Object(args[1])
    const Kept = isNew ? KeptComponent : hasRef ? KeptRef : undefined
    return Kept ? { ...element, type: Kept, props: { ...props, __type: type } } : element
  }
  return { ...React, createElement } as typeof React
}

function KeptComponent({ __type, ...props }: { __type: React.FunctionComponent }) {
  // One without state shows the latest values in any case, and stays for good.
  const hasState = /\b(use|default)[A-Z]/.test(String(__type))
  return <Latest key={useFirst(__type, hasState).count} {...props} __draw={__type} />
}

/** The same component for React, whichever the code has defined last. */
const Latest = ({ __draw, ...props }: { __draw: React.FunctionComponent }) => __draw(props)

const KeptRef = React.forwardRef(function KeptRef(
  { __type: Type, ...props }: { __type: React.ElementType },
  ref,
) {
  const { part } = useFirst(ref, true)
  return <Type {...props} ref={typeof ref === 'function' ? part : ref} />
})

/** The component or ref with which this place has begun, and how often it had begun before. */
function useFirst<Part>(part: Part, followsProperties: boolean) {
  const properties = React.useContext(WidgetProperties)
  const [first, begin] = React.useState({ part, properties, count: 0 })
  const isOutdated = followsProperties && (!properties || properties !== first.properties)
  const isOther = part !== first.part && (isOutdated || String(part) !== String(first.part))
  if (isOther) begin({ part, properties, count: first.count + 1 })
  return first
}

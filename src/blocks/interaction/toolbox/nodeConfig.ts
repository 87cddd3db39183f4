import type { Given } from '#blocks/core/util/values.ts'

/** A category with all that may be said about it. */
export interface NodeSettings {
  text: string | undefined
  name: string
  /** Of the row's text, and behind the selected row. */
  color: string
  /** Behind the flyout while the row is selected. */
  secondary_color: string
  element: {
    unselected_classname: string
    disabled_classname: string
    selected_classname: string
    style: string
    selected_style: string
  }
  icon: {
    style: string | undefined
    selected_style: string | undefined
    html: string | undefined
    selected_html: string | undefined
    /** A symbol of the page, in place of the markup. */
    font_id: string | undefined
    selected_font_id: string | undefined
  }
  children: ToolboxNodeConfig[]
  /** What the flyout shows, or the name under which the workspace knows how to make it. */
  blocks: Element[] | string
  /** A node that isn't selectable only folds and unfolds its children. */
  selectable: boolean
}
/** What an application says of a category. Its text may hold message references. */
export type ToolboxNodeConfig = Given<NodeSettings>

export const DEFAULT_NODE_CONFIG: Omit<NodeSettings, 'secondary_color'> = {
  text: undefined,
  name: '',
  color: '',
  element: {
    unselected_classname: '',
    disabled_classname: '',
    selected_classname: '',
    style: '',
    selected_style: '',
  },
  icon: {
    style: undefined,
    selected_style: undefined,
    html: undefined,
    selected_html: undefined,
    font_id: undefined,
    selected_font_id: undefined,
  },
  children: [],
  blocks: [],
  selectable: true,
}

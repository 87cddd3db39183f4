/** A category of the toolbox. Texts may hold message references. */
export interface ToolboxNodeConfig {
  text?: string
  name?: string
  /** Of the row's text, and behind the selected row. */
  color?: string
  /** Behind the flyout while the row is selected. */
  secondary_color?: string
  element?: {
    unselected_classname?: string
    disabled_classname?: string
    selected_classname?: string
    style?: string
    selected_style?: string
  }
  icon?: {
    style?: string
    selected_style?: string
    html?: string
    selected_html?: string
    font_id?: string
    selected_font_id?: string
  }
  children?: ToolboxNodeConfig[]
  /** What the flyout shows, or the name under which the workspace knows how to make it. */
  blocks?: Element[] | string
  selectable?: boolean
}

/** Ids of the filters in the page's SVG. */
export const FILTER = {
  REPLACEMENT_GLOW: 'tamberReplacementGlowFilter',
  DRAG_SHADOW: 'tamberDragFilter',
  SURROUND_SHADOW: 'tamberSurroundShadowFilter',
  SELECTED: 'tamberSelectedFilter',
  BOXSHADOW: 'tamberBoxShadowFilter',
  SURROUND_SHADOW_DARK: 'tamberSurroundShadowDarkFilter',
  DISABLED_HEAD_ICON: 'tamberDisabledHeadIconFilter',
  FOCUSED: 'tamberFocusedFilter',
} as const

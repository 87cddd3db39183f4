import { Color } from '#blocks/core/util/colour.ts'

import { DEFAULT_THEME_CONFIG, type ThemeConfig } from './themeConfig.ts'

/** Turns texts into colours, and puts the default theme's value wherever one can't be used. */
export function normalize_config(config: ThemeConfig): void {
  const usual = DEFAULT_THEME_CONFIG
  const { font, flyout, insertion_marker, shadow_style, disabled_color } = config

  const check = (value: string, isGood: boolean, fallback: string, what: string) => {
    if (!isGood) console.warn(`${what} ${value} replaced by default`)
    return isGood ? value : fallback
  }
  const read = (value: unknown, fallback: string, what: string) =>
    new Color(value, fallback, `${what} ${String(value)} replaced by default`)

  const isPoints = /^\d*\.?\d+\s*pt$/i.test(font.SIZE)
  font.SIZE = check(font.SIZE, isPoints, usual.font.SIZE, 'Font size')

  flyout.BACKGROUND_COLOR = read(
    flyout.BACKGROUND_COLOR,
    usual.flyout.BACKGROUND_COLOR,
    'Flyout background color',
  )

  const { COLOR, OPACITY } = insertion_marker
  insertion_marker.COLOR = read(COLOR, usual.insertion_marker.COLOR, 'Insertion marker color')
  if (OPACITY < 0 || OPACITY > 1) {
    console.warn(`Insertion marker opacity ${OPACITY} replaced by default`)
    insertion_marker.OPACITY = usual.insertion_marker.OPACITY
  }

  const { SHADOW_COLOR, EMPTY_COLOR, BORDER, NO_BORDER } = shadow_style
  const { shadow_style: shadows } = usual
  shadow_style.SHADOW_COLOR = read(SHADOW_COLOR, shadows.SHADOW_COLOR, 'Shadow color')
  shadow_style.EMPTY_COLOR = read(EMPTY_COLOR, shadows.EMPTY_COLOR, 'Invalid empty shadow color')
  const isPixels = /^\d*\.?\d+px$/i.test(BORDER)
  shadow_style.BORDER = check(BORDER, isPixels, shadows.BORDER, 'Invalid shadow border')
  shadow_style.NO_BORDER = check(
    NO_BORDER,
    NO_BORDER === '0',
    shadows.NO_BORDER,
    'Invalid shadow no_border',
  )

  for (const [key, value] of Object.entries(config.block_group_color)) {
    const warning = `Block group ${key} replaced by default`
    config.block_group_color[key] = new Color(value, usual.block_group_color[key], warning)
  }
  normalize_block_colours(config.block_color)
  const { fill, border } = disabled_color
  const { disabled_color: disabled } = usual
  disabled_color.fill = read(fill, disabled.fill, 'Block disabled fill color')
  disabled_color.border = read(border, disabled.border, 'Block disabled border color')
}

/** All blocks of one entry share its `Color`: by it they know that they have the same colour. */
function normalize_block_colours(colours: Record<string, ThemeConfig['block_color'][string]>) {
  for (const [key, entry] of Object.entries(colours)) {
    const fill = new Color()
    const border = new Color()
    if (!entry || !fill.set(entry.fill) || !border.set(entry.border)) {
      console.warn(`Block color ${key} and all its related colors deleted.`)
      delete colours[key]
      continue
    }
    Object.assign(entry, { fill, border })
    if (!entry.layer || new Color().set(entry.layer)) continue
    console.warn(`Illegal layer color ${entry.layer} of ${key} deleted.`)
    delete entry.layer
  }
}

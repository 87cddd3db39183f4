import escape from 'lodash/escape.js'

/** How a definition refers to a message or a colour of the theme. */
export const i18n = (key: string): string => `%{TMB_${key}}`

/** The argument for the round icon of a starting block. */
export const create_head_icon = (src: string) => ({
  type: 'field_icon',
  is_head: true,
  src,
  width: 38,
  height: 38,
  alt: '*',
})

// XML of shadow blocks, and of the inputs that they lie in.

export const text_shadow = (text = '', id = ''): string =>
  `<shadow type="text" id="${escape(id)}"><field name="TEXT">${escape(text)}</field></shadow>`

export const text_value = (name: string, text = ''): string => value(name, text_shadow(text))

export function number_shadow(number: number | string = '0', constraints?: string): string {
  const limits = constraints ? ` constraints="${escape(constraints)}"` : ''
  const field = `<field name="NUM"${limits}>${escape(String(number))}</field>`
  return `<shadow type="math_number">${field}</shadow>`
}

export const number_value = (
  name: string,
  number?: number | string,
  constraints?: string,
): string => value(name, number_shadow(number, constraints))

export const logic_shadow = (): string => '<empty type="logic_empty"></empty>'

export const logic_value = (name: string): string => value(name, logic_shadow())

const value = (name: string, shadow: string) => `<value name="${escape(name)}">${shadow}</value>`

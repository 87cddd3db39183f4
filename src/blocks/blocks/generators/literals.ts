import type { JsonJavaScriptGenerator } from './javascriptGenerator.ts'

const NUMBER_LITERAL = /^[+-]?(?:Infinity|\d*\.?\d+(?:e[+-]?\d+)?)$/

/** Typed text as a number if it is one. Leading zeros go: a program reads 0571 as 377. */
export const number_or_quoted = (generator: JsonJavaScriptGenerator, text: string): string =>
  NUMBER_LITERAL.test(text) ? text.replace(/^([+-]?)0+(?=\d)/, '$1') : generator.quote(text)

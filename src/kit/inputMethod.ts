/**
 * Whether a key only ends or changes a word that an input method writes, as Enter does with Chinese.
 * Safari sends the key after the word is done: there only `keyCode` tells.
 */
export const isInputMethodKey = ({ isComposing, keyCode }: KeyboardEvent): boolean =>
  isComposing || keyCode === 229

/** What the controls of this folder choose among. */
export type ChoiceValue = string | number

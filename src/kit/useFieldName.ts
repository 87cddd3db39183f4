import { createContext, useContext } from 'react'

/** The id of the text that stands beside the field in a form. */
export const FieldLabelId = createContext<string | undefined>(undefined)

/** What a screen reader calls a field: the name that its caller gives, else the text beside it. */
export function useFieldName(name?: string) {
  const labelId = useContext(FieldLabelId)
  return name ? { 'aria-label': name } : { 'aria-labelledby': labelId }
}

/** Two looks that the author chooses from. */
export const DialogStyle = { styleA: 'styleA', styleB: 'styleB' } as const
export type DialogStyle = (typeof DialogStyle)[keyof typeof DialogStyle]

export const DIALOG_THEME_COLOR = '#2B4BF2'

/** What a dialog shows, and who gets the answer. */
export type DialogRequest = {
  title: string
  text: string
  showCancelButton: boolean
  onConfirm: (value: string) => void
  onCancel: (value: string) => void
} & (
  | {
      type: 'MESSAGE'
      confirmButtonText: string
      /** An address, or empty. */
      image: string
    }
  | { type: 'SELECT'; option1: string; option2: string }
  | { type: 'PROMPT'; placeholder: string }
)

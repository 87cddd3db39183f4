import type { ComponentType } from 'react'

import { Alerts } from './Alerts.tsx'
import { Buttons } from './Buttons.tsx'
import { Choices } from './Choices.tsx'
import { Columns } from './Columns.tsx'
import { Dialogs } from './Dialogs.tsx'
import { DragList } from './DragList.tsx'
import { Dropdowns } from './Dropdowns.tsx'
import { Palette } from './Palette.tsx'
import { SettingsForm } from './SettingsForm.tsx'

/** What to do, and what should be seen. */
export const examples: [title: string, Example: ComponentType][] = [
  ['Buttons by look, with an icon, and disabled. The last one opens the file chooser.', Buttons],
  ['One of several, on or off, and a list. All three follow what is pressed.', Choices],
  ['A form of all fields: labels to the left, and one above.', SettingsForm],
  ['A menu drops down, groups open under the pointer, and a panel covers its button.', Dropdowns],
  ['Strips of four kinds. The last one can be closed.', Alerts],
  ['Press and hold a row, then drag it: a line shows where it goes.', DragList],
  ['A dialog, and three questions that come one after another. Enter confirms them.', Dialogs],
  ['Colours chosen here are remembered when something outside is pressed.', Palette],
  ['Shares of 48 columns, and what takes the space that is left.', Columns],
]

// Others' changes of a block for which the replay has no step: they show later, or hardly.
import { type I, TU, withoutEvents } from '#blocks/tamber.ts'

import { findBlock } from './replaySteps.ts'

/** To be called after the replay, which brings the blocks that cover shadow blocks. */
export function showHiddenChanges(before: I.WorkspaceJson, after: I.WorkspaceJson): void {
  for (const record of Object.values(after.blocks)) {
    const known = before.blocks[record.id]
    if (!known || known === record) continue
    renewTemplates(known, record)
    renewMarks(known, record)
  }
}

/** An input keeps the text of its covered shadow block as it was here. Somebody else may have typed another one. */
function renewTemplates(known: I.BlockJson, { id, shadows }: I.BlockJson): void {
  for (const [name, template] of Object.entries(shadows)) {
    if (!template || template === known.shadows[name]) continue
    const connection = findBlock(id)?.get_input(name)?.connection
    if (connection?.targetBlock()?.is_shadow() === false) {
      connection.set_shadow_from_string(template)
    }
  }
}

/** The first mark of a field comes in a record of its own, which no step takes. */
function renewMarks(known: I.BlockJson, { id, field_extra_attr: marks }: I.BlockJson): void {
  for (const [name, { has_been_edited }] of Object.entries(marks ?? {})) {
    if (has_been_edited === undefined || known.field_extra_attr?.[name]) continue
    const field = findBlock(id)?.get_field(name)
    if (!TU.base.is_field_default_value(field)) continue
    withoutEvents(() => field.set_has_been_edited(has_been_edited))
  }
}

// What others change in a block without a step of the replay: it shows later, or hardly.
import { type I, TU, withoutEvents } from '#blocks/tamber.ts'

import { findBlock } from './replaySteps.ts'

/** After the replay, which brings the blocks that cover others. */
export function showHiddenChanges(before: I.WorkspaceJson, after: I.WorkspaceJson): void {
  for (const record of Object.values(after.blocks)) {
    const known = before.blocks[record.id]
    if (!known || known === record) continue
    renewTemplates(known, record)
    renewMarks(known, record)
  }
}

/** What covers a shadow block has kept what that said here. Somebody else may have typed something before. */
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

// Undo takes back what one has done oneself, not what somebody else has put in its place since.
import { isDeepEqual } from '#base/deepValues.ts'
import type { ChangeEvent, I } from '#blocks/tamber.ts'
import type { WorkspaceData } from '#editor/blocklang/workspaces/workspaceData.ts'

import { getPartnerName } from './blockValues.ts'

/** For each kind of step what it has changed. */
const VALUES: Record<string, (json: I.WorkspaceJson, id: string, name: string) => unknown> = {
  field: readField,
  field_default_value: readField,
  mutation: ({ blocks }, id) => blocks[id]?.mutation,
  comment_text: ({ comments }, id) => comments[id]?.text,
}

function readField({ blocks }: I.WorkspaceJson, id: string, name: string): unknown {
  const fields = blocks[id]?.fields
  return fields?.[name] ?? fields?.[getPartnerName(name) ?? '']
}

/** The steps stay, and do nothing: the ones before them may have made the very block. */
export function noteOvertakenSteps(
  data: WorkspaceData,
  before: I.WorkspaceJson,
  after: I.WorkspaceJson,
): void {
  for (const event of [...data.getUndoStack(), ...data.getRedoStack()]) {
    if (event.type !== 'change') continue
    const step = event as ChangeEvent
    const read = VALUES[step.element]
    const [old, now] = [before, after].map((json) =>
      read?.(json, step._block_id, step.get_name() ?? ''),
    )
    if (!isDeepEqual(old, now)) step.is_overtaken = true
  }
}

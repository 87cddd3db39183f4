// What blocks keep when nobody can say any more how they look: all that was saved of them.
import { type BlockSvg, type I, InputType } from '#blocks/tamber.ts'

export interface SavedShape {
  record: I.BlockJson
  inputs: readonly { type: InputType; name: string }[]
}

export function readSavedShape(record: I.BlockJson, json: I.WorkspaceJson): SavedShape {
  const { connections } = json
  const inputs = Object.values(connections[record.id] ?? {}).flatMap((link) =>
    link.type === 'input'
      ? {
          type: link.input_type === 'value' ? InputType.VALUE : InputType.STATEMENT,
          name: link.input_name,
        }
      : [],
  )
  return { record: { ...record, is_output: gaveValue(record, json) ?? null }, inputs }
}

/** Known by the block's place in the program. A loose block that was made from XML doesn't tell. */
export function gaveValue(
  { id, parent_id, is_output }: I.BlockJson,
  { connections }: I.WorkspaceJson,
): boolean | undefined {
  const link = connections[parent_id ?? '']?.[id]
  if (link) return link.type === 'input' && link.input_type === 'value'
  return is_output ?? undefined
}

/** The block is saved as it came, and what its inputs held finds its place. */
export function takeSavedShape(block: BlockSvg, { record, inputs }: SavedShape): void {
  block.saved_record = record
  const isOutput = block.output_connection !== undefined
  if (isOutput !== Boolean(record.is_output)) {
    // In this order: a block that gives a value can't stand in a stack.
    if (isOutput) block.set_output(false)
    block.set_previous_statement(isOutput)
    block.set_next_statement(isOutput)
    if (!isOutput) block.set_output(true)
  }
  for (const { type, name } of inputs) if (!block.get_input(name)) block.append_input(type, name)
}

// Undo and pasting bring a block back by its mutation.
export function describeShape({ saved_record, inputList }: BlockSvg): Record<string, string> {
  if (!saved_record) return {}
  const inputs = inputList.filter(({ connection }) => connection)
  return {
    record: JSON.stringify(saved_record),
    inputs: JSON.stringify(inputs.map(({ type, name }) => ({ type, name }))),
  }
}
export function findShape(mutation: Element | undefined): SavedShape | undefined {
  const record = mutation?.getAttribute('record')
  if (!record) return undefined
  return {
    record: JSON.parse(record),
    inputs: JSON.parse(mutation?.getAttribute('inputs') ?? '[]'),
  }
}

import { block, type SavedBlock } from '../../../../samples/source/savedBlocks.ts'

export const defineFunction = (id: string, held: SavedBlock, name = '跳'): SavedBlock =>
  block(
    'procedures_2_defnoreturn',
    { NAME: name, PARAMS0: held, STACK: [] },
    { id, mutation: '<mutation><arg name="PARAMS0"></arg></mutation>' },
  )

export const parameter = (name: string, id: string): SavedBlock =>
  block('procedures_2_stable_parameter', { param_name: name, param_default_value: '=5' }, { id })

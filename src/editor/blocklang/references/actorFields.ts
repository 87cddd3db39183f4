import type { BlockSvg, Field } from '#blocks/tamber.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'

import { clearField, getShownBlocks, refreshToolbox } from './shownBlocks.ts'

interface ActorAction {
  id: string
  name: string
  styleList: { id: string }[]
}

/** Blocks name actors, their actions and the styles of these: all that are gone ask for another choice. */
export function refreshActorFields(): void {
  for (const block of getShownBlocks()) {
    refreshTarget(block.get_field('BUMP_TYPE'))
    refreshTarget(block.get_field('TARGET'))
    const action = findField(block, 'ACTOR_ACTION_ID', 'ACTOR_ACTION_WRAPPER')
    if (action) refreshAction(block, action)
  }
  refreshToolbox()
}

/** Other targets are no widgets, such as the edge of the canvas. */
function refreshTarget(field: Field | undefined): void {
  if (!field || !/^(ACTOR|BRUSH)_/.test(field.get_value())) return
  const widget = getWidgetById(field.get_value())
  if (widget) field.set_text(widget.title ?? '')
  else clearField(field)
}

function refreshAction(block: BlockSvg, actionField: Field): void {
  const styleField = findField(block, 'ACTOR_STYLE_ID', 'ACTOR_STYLE_WRAPPER')
  const widgetField = block.get_field('WIDGET_ID') ?? block.parent_block?.get_field('WIDGET_ID')
  const widget = getWidgetById(widgetField?.get_value() ?? '')
  const actions = (widget?.attributes.actionList ?? []) as ActorAction[]
  const action = actions.find(({ id }) => id === actionField.get_value())
  if (!action) {
    clearField(actionField)
    clearField(styleField)
    if (!widget) clearField(widgetField)
    return
  }
  actionField.set_text(action.name)
  const hasStyle = action.styleList.some(({ id }) => id === styleField?.get_value())
  if (!hasStyle) clearField(styleField)
}

/** The field lies on the block, or on a block in the input. */
const findField = (block: BlockSvg, name: string, input: string): Field | undefined =>
  block.get_field(name) ?? block.get_input_target_block(input)?.get_field(name)

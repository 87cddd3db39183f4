import { Tamber } from '#blocks/tamber.ts'
import { registerWidgetPackages } from '#player/registerWidgetPackages.ts'
import { setBlockTemplateBuilder } from '#work/componentRecords.ts'
import { registerComponents, WidgetCategory } from '#work/componentRegistry.ts'

import { getBlockDeclareGroups } from './blocklang/blockConfigs.ts'
import { getBlockMessages, languageGroups } from './blocklang/blockLanguage.ts'
import { ToviDropdownField } from './blocklang/fields/dropdownField.ts'
import { installFieldOverrides } from './blocklang/fields/fieldOverrides.ts'
import { ToviNumberDropdownField } from './blocklang/fields/numberDropdownField.ts'
import { resourceBlocks } from './blocklang/groups/resources.ts'
import { buildWidgetBlockTemplate } from './blocklang/groups/widgets/toolboxTemplate.ts'
import { hatPictures } from './blocklang/messages/hatPictures.ts'
import { registerBlockGroups } from './blocklang/registry/blockGroup.ts'
import { setEditorContext } from './blocklang/registry/editorContext.ts'
import { getBlockProfileList } from './blocklang/registry/profiles.ts'
import { storeContext } from './blocklang/registry/storeContext.ts'

let isRegistered = false

/** Makes all blocks of the editor known, once a page. It needs no page: programs compile without one. */
export function registerBlockLanguage(): void {
  if (isRegistered) return
  isRegistered = true

  // Definitions and toolbox entries read texts and colours.
  addThemeColours()
  Object.assign(Tamber.Msg, getBlockMessages(), hatPictures)

  Tamber.registry.field.register('field_tovi_dropdown', ToviDropdownField)
  Tamber.registry.field.register('field_tovi_number_dropdown', ToviNumberDropdownField)
  installFieldOverrides()
  registerComponents(WidgetCategory.UI, registerWidgetPackages())
  setBlockTemplateBuilder(buildWidgetBlockTemplate)
  setEditorContext(storeContext)

  registerBlockGroups(...languageGroups, resourceBlocks, ...getBlockDeclareGroups())
  Tamber.define_blocks_with_json_array(getBlockProfileList())
}

function addThemeColours(): void {
  for (const theme of Object.values(Tamber.theme.theme_list)) {
    if (!theme) continue
    const { block_color } = theme
    block_color.PARAM_BLOCK_COLOR = block_color.PROCEDURES_PARAM_HUE
    block_color.TEXT_HUE = block_color.TEXTS_HUE
  }
}

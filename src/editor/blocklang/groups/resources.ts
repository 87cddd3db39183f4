import { quoteJson } from '../program/callTexts.ts'
import { blockGroup } from '../registry/blockGroup.ts'
import { editorDropdown, expression } from '../registry/definitions.ts'
import { getEditorContext } from '../registry/editorContext.ts'

/** The choices of a picture and of an icon: they stand in the inputs of other blocks. */
export const resourceBlocks = blockGroup([
  {
    type: 'image_file_list_dropdown',
    definition: expression(
      '#ffffff',
      '%1',
      [editorDropdown('IMAGE_FILE_ID', () => getEditorContext().getImageFiles())],
      'String',
    ),
    code: ({ field }) => quoteJson(field('IMAGE_FILE_ID')),
  },
  {
    type: 'icon_file_list_dropdown',
    definition: expression(
      '#ffffff',
      '%1',
      [editorDropdown('ICON_FILE_ID', () => getEditorContext().getIconFiles())],
      'String',
    ),
    code: ({ field }) => quoteJson(field('ICON_FILE_ID')),
  },
])

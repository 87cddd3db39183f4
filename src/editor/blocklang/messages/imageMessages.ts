/**
 * Texts of the blocks for image widgets: their press event, properties and the picture shown.
 */
export const imageMessages = {
  IMAGE_ON_PRESS: '%1 当 %2 被 %3 时 %4 %5',
  IMAGE_SET_PROPERTY: '设置 %1 的 %2 为 %3',
  IMAGE_GET_PROPERTY: '%1 的 %2',
  IMAGE_GET_FILE_ID: '%1 的图片',
  IMAGE_SET_FIELD_ID: '设置 %1 的图片为 %2',
  IMAGE_GET_FILE_ID_TOOLTIP: '图片控件现在显示的图片。',
  IMAGE_SET_FIELD_ID_TOOLTIP: '让图片控件显示另一张图片，可以是素材，也可以是图片的网址。',
}

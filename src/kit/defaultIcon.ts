import { settings } from '#base/settings.ts'

/** Stands in for a button's missing icon. */
export const BUTTON_DEFAULT_ICON = {
  id: 'button_widget_default_icon',
  name: '收藏',
  md5: '',
  source: '',
  cdnUrl: settings.defaultButtonIconAddress,
}

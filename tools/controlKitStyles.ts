import type { Plugin } from 'vite'

/** Rules for whole pages: the kit's own elements all have classes. */
const PAGE_RULES = /^(html|body|a|a:active|a,\nbutton) \{[^}]*\}/gm

/** Keeps the mobile control kit of extension widgets from restyling the player's page around them. */
export const controlKitStyles = (): Plugin => ({
  name: 'control-kit-styles',
  enforce: 'pre',
  transform: {
    filter: { id: /antd-mobile\/es\/global\/global\.css/ },
    handler: (css) => css.replace(PAGE_RULES, ''),
  },
})

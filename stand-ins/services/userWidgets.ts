import { readFile } from 'node:fs/promises'

import { settings } from '../../src/base/settings.ts'
import { accept, type Service } from './server.ts'

/** A widget that the user has made and put into the catalogue, and the count of all uses. */
export const userWidgets: Service = () => ({
  'GET /velamin/web/user/widget/list': ({ headers }) => {
    const catalogue = new URL(settings.WIDGET_CATALOGUE_BASE)
    catalogue.port = headers.get('host')?.split(':')[1] ?? ''
    const item = {
      id: 1,
      widget_code: 'LUCKY_WHEEL',
      widget_name: '幸运转盘',
      icon: 'icon-dice',
      resource_url: `${catalogue.href}luckyWheel.jsx`,
      widget_type: 1,
    }
    return accept({ items: [item] })
  },
  'GET /mintleaf/extension-widgets/luckyWheel.jsx': async () =>
    new Response(await readFile('samples/source/wheel/luckyWheel.jsx')),
  'POST /data-center/widget': () => accept(null),
})

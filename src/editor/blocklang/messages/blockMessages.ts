import { canvasMessages } from './canvasMessages.ts'
import { categoryMessages } from './categoryMessages.ts'
import { controlMessages } from './controlMessages.ts'
import { dateMessages } from './dateMessages.ts'
import { dictionaryMessages } from './dictionaryMessages.ts'
import { eventMessages } from './eventMessages.ts'
import { listMessages } from './listMessages.ts'
import { operatorMessages } from './operatorMessages.ts'
import { phoneMessages } from './phoneMessages.ts'
import { screenMessages } from './screenMessages.ts'
import { sharedMessages } from './sharedMessages.ts'
import { variableMessages } from './variableMessages.ts'
import { widgetMessages } from './widgetMessages.ts'

const zhCN = {
  ...sharedMessages,
  ...categoryMessages,
  ...controlMessages,
  ...variableMessages,
  ...listMessages,
  ...dictionaryMessages,
  ...operatorMessages,
  ...eventMessages,
  ...screenMessages,
  ...phoneMessages,
  ...dateMessages,
  ...canvasMessages,
  ...widgetMessages,
}

export type BlockMessageKey = keyof typeof zhCN

/** All that the blocks and the toolbox say. There is one language. */
export const getBlockMessages = (
  language = 'zh-CN',
): Readonly<Record<BlockMessageKey, string>> | undefined =>
  language === 'zh-CN' ? zhCN : undefined

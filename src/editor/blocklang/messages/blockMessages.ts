import { categoryMessages } from './categoryMessages.ts'
import { controlMessages } from './controlMessages.ts'

const zhCN = { ...categoryMessages, ...controlMessages }

export type BlockMessageKey = keyof typeof zhCN

/** All that the blocks and the toolbox say. There is one language. */
export const getBlockMessages = (
  language = 'zh-CN',
): Readonly<Record<BlockMessageKey, string>> | undefined =>
  language === 'zh-CN' ? zhCN : undefined

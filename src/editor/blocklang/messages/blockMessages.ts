/*
 * Merges the message tables of the separate topics into one flat object and hands it out for
 * zh-CN, which is also the default; for another language the caller gets undefined. The key type
 * is derived from the merged object, so a key added to one of the tables is known to the type at
 * once.
 */
import { canvasMessages } from './canvasMessages.ts'
import { categoryMessages } from './categoryMessages.ts'
import { choiceMessages } from './choiceMessages.ts'
import { cloudDatabaseMessages } from './cloudDatabaseMessages.ts'
import { cloudDictionaryMessages } from './cloudDictionaryMessages.ts'
import { cloudTableMessages } from './cloudTableMessages.ts'
import { controlMessages } from './controlMessages.ts'
import { dateMessages } from './dateMessages.ts'
import { dictionaryMessages } from './dictionaryMessages.ts'
import { eventMessages } from './eventMessages.ts'
import { httpClientMessages } from './httpClientMessages.ts'
import { imageMessages } from './imageMessages.ts'
import { listMessages } from './listMessages.ts'
import { listViewerMessages } from './listViewerMessages.ts'
import { operatorMessages } from './operatorMessages.ts'
import { phoneMessages } from './phoneMessages.ts'
import { roomMessages } from './roomMessages.ts'
import { screenMessages } from './screenMessages.ts'
import { sharedMessages } from './sharedMessages.ts'
import { soundMessages } from './soundMessages.ts'
import { storageMessages } from './storageMessages.ts'
import { switchMessages } from './switchMessages.ts'
import { textWidgetMessages } from './textWidgetMessages.ts'
import { variableMessages } from './variableMessages.ts'
import { widgetMessages } from './widgetMessages.ts'

/**
 * The tables share one set of keys. Where two hold the same key, the later spread wins and the
 * compiler doesn't complain, so a new key has to differ from those of the other tables.
 */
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
  ...httpClientMessages,
  ...soundMessages,
  ...textWidgetMessages,
  ...storageMessages,
  ...imageMessages,
  ...canvasMessages,
  ...choiceMessages,
  ...switchMessages,
  ...roomMessages,
  ...listViewerMessages,
  ...widgetMessages,
  ...cloudDatabaseMessages,
  ...cloudDictionaryMessages,
  ...cloudTableMessages,
}

/**
 * PARAM_POSITION_X from canvasMessages is one of these keys, for example. Code typed with a key
 * that is removed from its table stops compiling.
 */
export type BlockMessageKey = keyof typeof zhCN

/** All that the blocks and the toolbox say. There is one language. */
export const getBlockMessages = (
  language = 'zh-CN',
): Readonly<Record<BlockMessageKey, string>> | undefined =>
  language === 'zh-CN' ? zhCN : undefined

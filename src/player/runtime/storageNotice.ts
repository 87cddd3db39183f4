import { isServerSide } from '#base/platform.ts'

export const NOT_STORED = '手机存储空间已满或不可用，数据只在本次运行中有效'
const SHOWN_MS = 10_000

let isTold = false

/** Once a run. Otherwise people find out the next day that what they have written is gone. */
export function tellNotStored(): void {
  if (isTold || isServerSide()) return
  isTold = true
  const notice = document.createElement('div')
  notice.setAttribute('role', 'alert')
  notice.className = 'storage-notice'
  notice.textContent = NOT_STORED
  notice.addEventListener('click', () => notice.remove())
  setTimeout(() => notice.remove(), SHOWN_MS)
  document.body.append(notice)
}

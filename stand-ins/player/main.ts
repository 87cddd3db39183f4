// Plays a published work. On a computer or tablet the page shows a phone, in which it plays.
import { isPhone } from '../isPhone.ts'
import { loadPublishedWork } from './publishedWork.ts'

const loading = loadPublishedWork()
if (isPhone() || window !== window.parent) void play()
else void import('./ShownPhone.tsx').then(({ showPhone }) => showPhone(loading), tellFailure)

async function play(): Promise<void> {
  const player = import('#player/main.ts')
  try {
    const work = await loading
    await player
    if (!work) return tell('这个作品还没有发布')
    document.title = work.title
    window.postMessage({ type: 'run', options: work }, '/')
  } catch (error) {
    tellFailure(error)
  }
}

function tellFailure(error: unknown): void {
  console.error(error)
  tell('作品没有打开，请刷新页面再试一次')
}

/** As the player tells its own failures. */
function tell(message: string): void {
  const notice = document.createElement('div')
  notice.setAttribute('role', 'alert')
  notice.className = 'start-failure'
  notice.textContent = message
  document.body.append(notice)
}

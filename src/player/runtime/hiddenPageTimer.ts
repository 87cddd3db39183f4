// Browsers let the timers of a hidden page fire once a second, and later once a minute. Those of a worker keep time.
const WORKER = 'onmessage = ({ data: [id, delayMs] }) => setTimeout(() => postMessage(id), delayMs)'

const callbacks = new Map<number, () => void>()
let lastId = 0
let worker: Worker | undefined

export function callByWorker(callback: () => void, delayMs: number): void {
  try {
    worker ??= startWorker()
  } catch {
    // The page around the app allows none: its own timer has to do.
    return
  }
  callbacks.set(++lastId, callback)
  worker.postMessage([lastId, delayMs])
}

function startWorker(): Worker {
  const started = new Worker(URL.createObjectURL(new Blob([WORKER])))
  started.addEventListener('message', ({ data: id }: MessageEvent<number>) => {
    callbacks.get(id)?.()
    callbacks.delete(id)
  })
  return started
}

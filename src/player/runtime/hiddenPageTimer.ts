// Browsers let the timers of a hidden page fire once a second, and later once a minute. Those of a worker keep time.
const WORKER =
  'onmessage = ({ data, ports: [caller] }) => setTimeout(() => caller.postMessage(0), data)'

let worker: Worker | undefined

export function callByWorker(callback: () => void, delayMs: number): void {
  try {
    worker ??= new Worker(URL.createObjectURL(new Blob([WORKER])))
  } catch {
    // The page around the app allows none: its own timer has to do.
    return
  }
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = () => {
    port1.close()
    callback()
  }
  worker.postMessage(delayMs, [port2])
}

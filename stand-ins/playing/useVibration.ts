import { useEffect, type RefObject } from 'react'

const SHAKE_MS = 80

/** The phone trembles while its app vibrates: computers can't. */
export function useVibration(
  phone: RefObject<HTMLElement>,
  frame: RefObject<HTMLIFrameElement>,
  run: string,
): void {
  useEffect(() => {
    let trembling: Animation | undefined
    const stop = () => trembling?.cancel()
    const listen = ({ source, data: { type, data } }: MessageEvent) => {
      if (source !== frame.current?.contentWindow) return
      if (type === 'DEVICE_NOT_VIBRATE') stop()
      if (type !== 'DEVICE_VIBRATE') return
      stop()
      const places = [0, -2, 2, 0].map((x) => ({ translate: `${x}px` }))
      const iterations = Math.max(0, data.duration / SHAKE_MS || 0)
      trembling = phone.current?.animate(places, { duration: SHAKE_MS, iterations })
    }
    window.addEventListener('message', listen)
    return () => {
      window.removeEventListener('message', listen)
      stop()
    }
  }, [phone, frame, run])
}

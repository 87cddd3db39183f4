// The phone's side of the emulator: what this page and the player tell each other about it.
import { useEffect, useState, type RefObject } from 'react'

/** A ball on the phone would roll that way. Right and down are positive, and 1 is the most. */
export interface Tilt {
  x: number
  y: number
}

export interface Call {
  callType: '' | 'dialOutCall' | 'incomingCall'
  callStatus: 'IDEL' | 'RINGING' | 'OFFHOOK'
}

const MAX_TILT_DEGREES = 30

const FLAT: Tilt = { x: 0, y: 0 }
const NO_CALL: Call = { callType: '', callStatus: 'IDEL' }
const GRAVITY = 9.81
const SOMEBODY = '138 0013 8000'

export function useEmulator(frame: RefObject<HTMLIFrameElement>) {
  const [call, setCall] = useState(NO_CALL)
  const [tilt, setTilt] = useState(FLAT)

  const tell = (data: object) =>
    frame.current?.contentWindow?.postMessage({ type: 'EMULATOR', data }, '/')
  const hold = (held: Tilt) => {
    setTilt(held)
    tell({ accelerometerUpdate: gravityOf(held) })
  }

  useEffect(() => {
    const listen = ({ source, data: { type, data } }: MessageEvent) => {
      if (source !== frame.current?.contentWindow) return
      if (type === 'TO_EMULATOR') setCall((before) => ({ ...before, ...data.phoneCallInfo }))
      // Another work, or the same one again.
      if (type === 'EMULATOR' && 'ready' in data) {
        setCall(NO_CALL)
        hold(FLAT)
      }
    }
    window.addEventListener('message', listen)
    return () => window.removeEventListener('message', listen)
  })

  return {
    call,
    tilt,
    hold,
    shake: () => tell({ shake: true }),
    sendSms: () =>
      tell({
        onReceiveSms: {
          receiveSmsPageVisible: true,
          receiveSmsNumber: SOMEBODY,
          receiveSmsContent: '你好，这是一条短信',
        },
      }),
    ring: () => {
      const ringing: Call = { callType: 'incomingCall', callStatus: 'RINGING' }
      tell({ onReceivePhoneCall: { ...ringing, phoneNumber: SOMEBODY, callingPageVisible: true } })
      setCall(ringing)
    },
    answer: () => {
      const talking: Call = { ...call, callStatus: 'OFFHOOK' }
      tell({ onPhoneCallConnect: talking })
      setCall(talking)
    },
    hangUp: () => {
      const ended: Call = { ...call, callStatus: 'IDEL' }
      tell({ onPhoneCallEnd: { ...ended, callingPageVisible: false } })
      setCall(ended)
    },
  }
}

/** What the accelerometer of a phone at rest reads. */
function gravityOf({ x, y }: Tilt): object {
  const right = Math.sin((x * MAX_TILT_DEGREES * Math.PI) / 180)
  const down = Math.sin((y * MAX_TILT_DEGREES * Math.PI) / 180)
  const up = Math.sqrt(1 - right ** 2 - down ** 2)
  return { x: -right * GRAVITY, y: down * GRAVITY, z: up * GRAVITY }
}

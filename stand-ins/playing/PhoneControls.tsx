import { TiltBall } from './TiltBall.tsx'
import type { useEmulator } from './useEmulator.ts'

interface Props {
  emulator: ReturnType<typeof useEmulator>
  shake: () => void
  restart: () => void
}

/** What happens to the phone from outside. */
export function PhoneControls({ emulator, shake, restart }: Props) {
  const { callType, callStatus } = emulator.call
  const isAnswerAwaited = callType === 'dialOutCall' && callStatus === 'RINGING'
  return (
    <menu>
      <button type="button" onClick={restart}>
        重新开始
      </button>
      {callStatus === 'IDEL' && (
        <button type="button" onClick={emulator.ring}>
          来电
        </button>
      )}
      {isAnswerAwaited && (
        <button type="button" onClick={emulator.answer}>
          对方接听
        </button>
      )}
      {callStatus !== 'IDEL' && (
        <button type="button" onClick={emulator.hangUp}>
          对方挂断
        </button>
      )}
      <button type="button" onClick={emulator.sendSms}>
        短信
      </button>
      <button type="button" onClick={shake}>
        摇一摇
      </button>
      <TiltBall tilt={emulator.tilt} hold={emulator.hold} />
    </menu>
  )
}

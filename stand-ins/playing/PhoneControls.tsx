import type { PackagedWork } from '#work/records.ts'

import { TiltBall } from './TiltBall.tsx'
import type { useEmulator } from './useEmulator.ts'

interface Props {
  work: PackagedWork | undefined
  emulator: ReturnType<typeof useEmulator>
  shake: () => void
  restart: () => void
}

/** What happens to the phone from outside, as far as the work hears of it. */
export function PhoneControls({ work, emulator, shake, restart }: Props) {
  const { callType, callStatus } = emulator.call
  const has = (type: string) =>
    Object.values(work?.widgetMap ?? {}).some((widget) => widget.type === type)
  const asksFor = (operation: RegExp) => operation.test(work?.blockCode ?? '')
  const isAnswerAwaited = callType === 'dialOutCall' && callStatus === 'RINGING'
  return (
    <menu>
      <button type="button" onClick={restart}>
        重新开始
      </button>
      {has('PHONE_DIALER_WIDGET') && callStatus === 'IDEL' && (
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
      {has('SMS_SERVICE_WIDGET') && (
        <button type="button" onClick={emulator.sendSms}>
          短信
        </button>
      )}
      {asksFor(/\bon(Device|GyroscopePhone)Shake\b/) && (
        <button type="button" onClick={shake}>
          摇一摇
        </button>
      )}
      {asksFor(/\bgetGyroscope/) && <TiltBall tilt={emulator.tilt} hold={emulator.hold} />}
    </menu>
  )
}

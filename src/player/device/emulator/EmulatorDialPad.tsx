import { IconFont } from '#kit/IconFont.tsx'
import { emitWidgetEvent } from '#player/core/eventBus.ts'

import { dialPadKeys } from './dialPadKeys.ts'
import { postToEmulator } from './emulatorBridge.ts'
import { BackButton, EmulatorPage } from './EmulatorPage.tsx'
import { updatePhoneInfo, usePageState, usePhoneInfo } from './phoneInfo.ts'

export function EmulatorDialPad() {
  const { dialPageVisible, phoneNumber, phoneDialWidgetId } = usePhoneInfo()
  const [dialled, setDialled] = usePageState(dialPageVisible, () => phoneNumber, phoneNumber)

  const call = () => {
    if (!dialled) return
    const info = { callType: 'dialOutCall', callStatus: 'RINGING' } as const
    updatePhoneInfo({
      ...info,
      dialPageVisible: false,
      callingPageVisible: true,
      phoneNumber: dialled,
    })
    void emitWidgetEvent('PHONE_DIALER_WIDGET', 'onPhoneCallStart', phoneDialWidgetId)
    postToEmulator({ phoneCallInfo: { ...info, dialOutPhoneNumber: dialled } })
  }

  return (
    <EmulatorPage className="emulator-dial-pad" isShown={dialPageVisible}>
      <BackButton page="dialPageVisible" />
      <output>{dialled}</output>
      <div className="emulator-keys">
        {dialPadKeys.map(({ number, letter }) => (
          <button key={number} type="button" onClick={() => setDialled(dialled + number)}>
            {number}
            <small>{letter}</small>
          </button>
        ))}
        <span />
        <button type="button" className="emulator-call-key emulator-green" onClick={call}>
          <IconFont type="icon-phone-call-dial" />
        </button>
        <button
          type="button"
          className="emulator-delete-key"
          onClick={() => setDialled(dialled.slice(0, -1))}
        >
          <span>x</span>
        </button>
      </div>
    </EmulatorPage>
  )
}

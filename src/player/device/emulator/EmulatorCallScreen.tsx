import { useEffect, useState } from 'react'

import { IconFont } from '#kit/IconFont.tsx'
import { emitWidgetEvent, emitWidgetEventType } from '#player/core/eventBus.ts'
import type { EmulatorPhoneInfo } from '#player/core/store.ts'

import { PhoneCallEndState } from '../widgets/phoneDialer/phoneCallEndState.ts'
import { postToEmulator } from './emulatorBridge.ts'
import { EmulatorPage } from './EmulatorPage.tsx'
import { updatePhoneInfo, useEmulatorText, usePageState, usePhoneInfo } from './phoneInfo.ts'

export function EmulatorCallScreen() {
  const info = usePhoneInfo()
  const isShown = info.callingPageVisible
  const [latestCall, setLatestCall] = useState(info)
  if (isShown && latestCall !== info) setLatestCall(info)
  // While the page fades out it still shows the call that was.
  const { callType, callStatus, phoneNumber, phoneDialWidgetId } = isShown ? info : latestCall
  const isRinging = callStatus === 'RINGING'
  const talkTime = useTalkTime(isShown, callStatus)
  const text = useEmulatorText()

  return (
    <EmulatorPage className="emulator-call" isShown={isShown}>
      {callType && (
        <>
          <h1>{phoneNumber}</h1>
          <p>
            {isRinging ? text(callType === 'dialOutCall' ? 'onRinging' : 'phoneNumber') : talkTime}
          </p>
        </>
      )}
      <menu>
        {callType === 'dialOutCall' && (
          <HangUpButton label={text('callEnd')} press={() => endOwnCall(phoneDialWidgetId)} />
        )}
        {callType === 'incomingCall' && (
          <HangUpButton
            label={text(isRinging ? 'callRefuse' : 'callEnd')}
            press={() => endIncomingCall(isRinging)}
          />
        )}
        {callType === 'incomingCall' && isRinging && (
          <button type="button" onClick={acceptCall}>
            <span className="emulator-call-key emulator-green">
              <IconFont type="icon-phone-call-dial" />
            </span>
            {text('callConnect')}
          </button>
        )}
      </menu>
    </EmulatorPage>
  )
}

const HangUpButton = ({ label, press }: { label: string; press: () => void }) => (
  <button type="button" onClick={press}>
    <span className="emulator-call-key emulator-red">
      <IconFont type="icon-phone-call-disconnect" />
    </span>
    {label}
  </button>
)

function endOwnCall(widgetId: string): void {
  updatePhoneInfo({ callingPageVisible: false, callStatus: 'IDEL' })
  const { DIAL_OUT_CALL_END } = PhoneCallEndState
  void emitWidgetEvent('PHONE_DIALER_WIDGET', 'onPhoneCallEnd', widgetId, DIAL_OUT_CALL_END)
  postToEmulator({ phoneCallInfo: { callType: 'dialOutCall', callStatus: 'IDEL' } })
}

function endIncomingCall(isRinging: boolean): void {
  const { INCOMING_CALL_REFUSE_END, INCOMING_CALL_CONNECT_END } = PhoneCallEndState
  const state = isRinging ? INCOMING_CALL_REFUSE_END : INCOMING_CALL_CONNECT_END
  void emitWidgetEventType('PHONE_DIALER_WIDGET', 'onPhoneCallEnd', state)
  updatePhoneInfo({ callingPageVisible: false, callStatus: 'IDEL' })
  postToEmulator({ phoneCallInfo: { callStatus: 'IDEL' } })
}

function acceptCall(): void {
  updatePhoneInfo({ callStatus: 'OFFHOOK' })
  void emitWidgetEventType('PHONE_DIALER_WIDGET', 'onConnectReceivePhoneCall')
  postToEmulator({ phoneCallInfo: { callStatus: 'OFFHOOK' } })
}

/** Minutes and seconds since the call was taken. */
function useTalkTime(isShown: boolean, callStatus: EmulatorPhoneInfo['callStatus']): string {
  const [seconds, setSeconds] = usePageState(isShown, () => 0, callStatus)
  const isTalking = isShown && callStatus === 'OFFHOOK'
  useEffect(() => {
    if (!isTalking) return
    const timer = setInterval(() => setSeconds((count) => count + 1), 1000)
    return () => clearInterval(timer)
  }, [isTalking, setSeconds])
  // Hours are not shown.
  return [Math.floor(seconds / 60) % 60, seconds % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(' : ')
}

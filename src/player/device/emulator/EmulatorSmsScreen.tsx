import { useEffect, useRef } from 'react'

import { IconFont } from '#kit/IconFont.tsx'
import { ToviInput } from '#kit/ToviInput.tsx'
import { ToviTextarea, type ToviTextareaHandle } from '#kit/ToviTextarea.tsx'
import { emitWidgetEvent } from '#player/core/eventBus.ts'
import { InvisibleWidget } from '#player/runtime/widgetInstances.ts'
import { getWidgetInstance } from '#player/runtime/widgetProperties.ts'

import { BackButton, EmulatorPage } from './EmulatorPage.tsx'
import { useEmulatorText, usePageState, usePhoneInfo } from './phoneInfo.ts'

const MAX_ROWS = 7

export function EmulatorSmsScreen() {
  const { sendSmsPageVisible, sendSmsNumber, sendSmsContent, smsWidgetId } = usePhoneInfo()
  const [sms, setSms] = usePageState(
    sendSmsPageVisible,
    () => ({ number: sendSmsNumber, content: sendSmsContent, rows: 1, sent: [] as string[] }),
    sendSmsNumber,
    sendSmsContent,
  )
  const { number, content, rows, sent } = sms
  const field = useRef<ToviTextareaHandle>(null)
  const bubbles = useRef<HTMLOListElement>(null)
  const text = useEmulatorText()

  useEffect(() => {
    const list = bubbles.current!
    list.scrollTo({ top: list.scrollHeight, behavior: 'smooth' })
  }, [sent])

  const send = () => {
    if (!number || !content) return
    setSms({ number, content: '', rows: 1, sent: [...sent, content] })
    void emitWidgetEvent('SMS_SERVICE_WIDGET', 'onSendSmsSuccess', smsWidgetId, content, number)
    const widget = getWidgetInstance(smsWidgetId)
    if (widget instanceof InvisibleWidget) widget.widgetLog('sendSmsLog', { phoneNumber: number })
  }

  return (
    <EmulatorPage className="emulator-sms" isShown={sendSmsPageVisible}>
      <header>
        <BackButton page="sendSmsPageVisible" />
        <h1>{text('smsReceiver')}</h1>
      </header>
      <ToviInput
        value={number}
        maxLength={20}
        placeholder={text('smsSendNumberPlaceHolder')}
        onChange={(typed) => setSms({ ...sms, number: typed })}
      />
      <ol ref={bubbles}>
        {sent.map((bubble, index) => (
          <li key={index}>{bubble}</li>
        ))}
      </ol>
      <footer>
        <ToviTextarea
          ref={field}
          value={content}
          maxLength={200}
          rows={rows}
          placeholder={text('smsContentPlaceHolder')}
          onChange={(event) => {
            const rowCount = Math.ceil(field.current?.getRowCount() ?? 1)
            setSms({ ...sms, content: event.target.value, rows: Math.min(MAX_ROWS, rowCount) })
          }}
        />
        <button type="button" aria-disabled={!number || !content} onClick={send}>
          <IconFont type="icon-phone-send-sms" />
        </button>
      </footer>
    </EmulatorPage>
  )
}

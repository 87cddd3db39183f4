import { useEffect } from 'react'

import { IconFont } from '#kit/IconFont.tsx'

import { updatePhoneInfo, useEmulatorText, usePhoneInfo } from './phoneInfo.ts'

const SHOWN_MS = 2000

export function EmulatorSmsNotice() {
  const { receiveSmsPageVisible, receiveSmsNumber, receiveSmsContent } = usePhoneInfo()
  const text = useEmulatorText()
  useEffect(() => {
    if (!receiveSmsPageVisible) return
    const hide = () => updatePhoneInfo({ receiveSmsPageVisible: false })
    const timer = setTimeout(hide, SHOWN_MS)
    return () => clearTimeout(timer)
  }, [receiveSmsPageVisible, receiveSmsNumber, receiveSmsContent])
  return (
    <section
      className={`emulator-notice ${receiveSmsPageVisible ? '' : 'emulator-notice-hidden'}`}
      aria-hidden={!receiveSmsPageVisible}
    >
      <header>
        <IconFont type="icon-widget-sms-service" />
        {text('sms')}
        <time>{text('now')}</time>
      </header>
      <strong>{receiveSmsNumber}</strong>
      <p>{receiveSmsContent}</p>
    </section>
  )
}

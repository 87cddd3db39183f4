import type { ReactNode } from 'react'

import { IconFont } from '#kit/IconFont.tsx'

import { updatePhoneInfo, type EmulatorPageFlag } from './phoneInfo.ts'

import './emulator.css'

interface Props {
  className: string
  isShown: boolean
  children: ReactNode
}

/** Fades in over the screen. While it is hidden, touches and the keyboard's focus pass it by. */
export const EmulatorPage = ({ className, isShown, children }: Props) => (
  <section
    className={`emulator-page ${className} ${isShown ? '' : 'emulator-page-hidden'}`}
    aria-hidden={!isShown}
  >
    {children}
  </section>
)

/** Closes its page. */
export const BackButton = ({ page }: { page: EmulatorPageFlag }) => (
  <button
    type="button"
    className="emulator-back"
    onClick={() => updatePhoneInfo({ [page]: false })}
  >
    <IconFont type="icon-phone-nav-back" />
  </button>
)

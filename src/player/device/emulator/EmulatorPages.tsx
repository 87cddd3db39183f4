import type { ReactNode } from 'react'

import { EmulatorCallScreen } from './EmulatorCallScreen.tsx'
import { EmulatorContactList } from './EmulatorContactList.tsx'
import { EmulatorDialPad } from './EmulatorDialPad.tsx'
import { EmulatorSmsNotice } from './EmulatorSmsNotice.tsx'
import { EmulatorSmsScreen } from './EmulatorSmsScreen.tsx'

/** Each of these lies over those that stand before it. */
export const EmulatorPages = (): ReactNode => (
  <>
    <EmulatorDialPad />
    <EmulatorContactList />
    <EmulatorSmsScreen />
    <EmulatorSmsNotice />
    <EmulatorCallScreen />
  </>
)

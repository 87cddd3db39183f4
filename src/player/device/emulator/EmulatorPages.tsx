import type { ReactNode } from 'react'

import { EmulatorCallScreen } from './EmulatorCallScreen.tsx'
import { EmulatorContactList } from './EmulatorContactList.tsx'
import { EmulatorDialPad } from './EmulatorDialPad.tsx'
import { EmulatorSmsNotice } from './EmulatorSmsNotice.tsx'
import { EmulatorSmsScreen } from './EmulatorSmsScreen.tsx'

/** What shows lies over what stands before it. */
export const EmulatorPages = (): ReactNode => (
  <>
    <EmulatorDialPad />
    <EmulatorContactList />
    <EmulatorSmsScreen />
    <EmulatorSmsNotice />
    <EmulatorCallScreen />
  </>
)

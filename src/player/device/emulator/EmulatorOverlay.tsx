import { EmulatorCallScreen } from './EmulatorCallScreen.tsx'
import { EmulatorContactList } from './EmulatorContactList.tsx'
import { EmulatorDialPad } from './EmulatorDialPad.tsx'
import { EmulatorSmsNotice } from './EmulatorSmsNotice.tsx'
import { EmulatorSmsScreen } from './EmulatorSmsScreen.tsx'
import { SCREEN_MASK_ID } from './screenMask.ts'

/** The phone's own pages, for where there is no phone. In the shell they never show. */
export const EmulatorOverlay = () => (
  <>
    <EmulatorDialPad />
    <EmulatorContactList />
    <EmulatorSmsScreen />
    <EmulatorSmsNotice />
    <EmulatorCallScreen />
    <EmulatorScreenMask />
  </>
)

const EmulatorScreenMask = () => <div id={SCREEN_MASK_ID} />

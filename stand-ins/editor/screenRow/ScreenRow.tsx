import { ScreenTabs } from './ScreenTabs.tsx'
import { UndoButtons } from './UndoButtons.tsx'

import './screenRow.css'

/** Over the blocks: whose they are, and the way back to how they were. */
export const ScreenRow = () => (
  <div className="screen-row">
    <ScreenTabs />
    <UndoButtons />
  </div>
)

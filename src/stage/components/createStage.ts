import { drawLettersOfPage } from './pageLetters.ts'
import { type HostMakers, RumpleStage } from './rumpleStage.ts'

const VERSION = '0.5.9-10'

let hasGreeted = false

/** A new stage with its own canvas; only the bus is shared. It can have what there are makers for. */
export function create_stage(makers: HostMakers = {}): RumpleStage {
  greet()
  drawLettersOfPage()
  return new RumpleStage(makers)
}

function greet(): void {
  if (hasGreeted) return
  hasGreeted = true
  console.log(
    `%cWelcome to ❤ Zentari Stage - v${VERSION} ❤ for Rumple o(*￣▽￣*)ブ`,
    'color: #BC2424; text-shadow: 0 1px 0 #8D1B1B',
  )
}

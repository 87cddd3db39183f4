import { Stage } from '#stage/stage.ts'

const VERSION = '0.5.9-10'

let hasGreeted = false

/** A new stage with its own canvas; only the bus is shared. */
export function create_stage(): Stage {
  greet()
  return new Stage()
}

function greet(): void {
  if (hasGreeted) return
  hasGreeted = true
  console.log(
    `%cWelcome to ❤ Zentari Stage - v${VERSION} ❤ for Rumple o(*￣▽￣*)ブ`,
    'color: #BC2424; text-shadow: 0 1px 0 #8D1B1B',
  )
}

import { createTurns } from '#base/turns.ts'

/**
 * Opening a project, saving it and going back to an earlier version run one after another: otherwise the
 * id of one work could meet the content of another, and the next save would write over that work.
 */
export const inProjectTurn = createTurns()

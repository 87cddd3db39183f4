import type { ReactNode } from 'react'

import { formatIntlMessage } from '#editor/editor.ts'

import { TypedInput } from '../controls/TypedInput.tsx'
import { showFailure } from '../notices/tellUser.ts'

interface Props {
  name: string
  /** The message id of what is wrong with the name. */
  findFault: (name: string) => string | false | undefined
  rename: (name: string) => void
  after?: ReactNode
}

/** The old name comes back in the place of one that can't be. */
export function NameInput({ name, findFault, rename, after }: Props) {
  const take = (typed: string) => {
    if (!typed || typed === name) return
    const fault = findFault(typed)
    if (fault) showFailure(formatIntlMessage(fault))
    else rename(typed)
  }
  return (
    <TypedInput
      aria-label={formatIntlMessage('name')}
      defaultValue={name}
      isTrimmed
      after={after}
      onBlur={take}
    />
  )
}

import { useRef } from 'react'

import { SampleList, type SampleListProps } from './SampleList.tsx'

/** On a phone the player fills the screen, and the other works wait behind the tab at its lower end. */
export function SampleSheet({
  choose,
  restart,
  ...list
}: SampleListProps & { restart: () => void }) {
  const sheet = useRef<HTMLDialogElement>(null)
  return (
    <>
      <button type="button" className="more-works" onClick={() => sheet.current?.showModal()}>
        更多作品
      </button>
      <dialog ref={sheet} onClick={() => sheet.current?.close()}>
        <SampleList {...list} choose={choose} />
        <button type="button" onClick={restart}>
          重新开始
        </button>
      </dialog>
    </>
  )
}

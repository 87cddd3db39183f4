import { formatIntlMessage } from '#editor/editor.ts'
import { ToviRadioGroup, ToviRadioItem } from '#kit/choice/ToviRadioGroup.tsx'
import { IconFont } from '#kit/IconFont.tsx'

import { LibraryData } from './LibraryData.tsx'
import { LibraryFiles } from './LibraryFiles.tsx'
import { libraryKinds } from './libraryKinds.ts'

import '../card/card.css'
import './library.css'

export type LibraryTab = keyof typeof libraryKinds | 'data'

interface Props {
  tab: LibraryTab
  setTab: (tab: LibraryTab) => void
  close: () => void
}

/** Beside the phone: what widgets and blocks of the work can use. */
export const Library = ({ tab, setTab, close }: Props) => (
  <section className="card library">
    <header>
      <ToviRadioGroup value={tab} onChange={setTab}>
        {Object.entries(libraryKinds).map(([key, { label }]) => (
          <ToviRadioItem key={key} value={key}>
            {formatIntlMessage(label)}
          </ToviRadioItem>
        ))}
        <ToviRadioItem value="data">数据</ToviRadioItem>
      </ToviRadioGroup>
      <button type="button" aria-label="关闭" onClick={close}>
        <IconFont type="icon-close" />
      </button>
    </header>
    {tab === 'data' ? <LibraryData /> : <LibraryFiles key={tab} kind={libraryKinds[tab]} />}
  </section>
)

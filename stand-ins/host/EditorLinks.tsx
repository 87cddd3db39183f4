import type { ChangeEvent } from 'react'

import { blockSamples } from '../../samples/list.ts'

/** The ways to apps of one's own: from nothing, from those made of blocks, and from a file. */
export const EditorLinks = () => (
  <nav className="editor-links">
    <a href="/editor/">做一个应用</a>
    <p>
      从例子开始：
      {blockSamples.map(({ file, title }) => (
        <a key={file} href={`/editor/?sample=${file.replace('.json', '')}`}>
          {title}
        </a>
      ))}
    </p>
    <label>
      打开作品文件…
      <input type="file" onChange={(event) => void openInEditor(event)} />
    </label>
  </nav>
)

/** The editor takes it from there. */
async function openInEditor({ currentTarget }: ChangeEvent<HTMLInputElement>): Promise<void> {
  const file = currentTarget.files?.[0]
  if (!file) return
  // Else the browser says nothing when the same file is chosen again, after "back".
  currentTarget.value = ''
  try {
    sessionStorage.setItem('projectFile', await file.text())
    location.assign('/editor/')
  } catch {
    // The file is too big for the storage, or the browser has no storage.
    alert('请先打开编辑器，再从左上角的 Tovi 菜单打开这个文件')
  }
}

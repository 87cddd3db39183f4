import { dispatchEditorAction, editorStore, formatIntlMessage } from '#editor/editor.ts'
import { ToviDropdown } from '#kit/choice/ToviDropdown.tsx'
import { ToviUploadButton } from '#kit/surfaces/ToviUploadButton.tsx'

import { blockSamples } from '../../../samples/list.ts'
import { openProject } from '../openWork.ts'
import { SavedWorks } from './SavedWorks.tsx'

/** Other works to open: links lead out of the page, which asks when something isn't saved. */
export const WorkMenu = () => (
  <ToviDropdown
    className="work-menu"
    overlay={
      <nav>
        <a href="/editor/">新的作品</a>
        <ToviUploadButton onChange={([file]) => file && void askToOpen(file)}>
          打开作品文件…
        </ToviUploadButton>
        <button type="button" onClick={download}>
          下载作品文件
        </button>
        {blockSamples.map(({ file, title }) => (
          <a key={file} href={`/editor/?sample=${file.replace('.json', '')}`}>
            例子：{title}
          </a>
        ))}
        <a href="/">回到首页</a>
        <SavedWorks />
      </nav>
    }
  >
    <h1>Tovi</h1>
  </ToviDropdown>
)

const download = () =>
  void dispatchEditorAction({ type: 'ASYNC_EXPORT_PROJECT_AS_JSON', payload: {} })

async function askToOpen(file: File): Promise<void> {
  const text = await file.text()
  if (!editorStore.getState().common.isProjectModified) return openProject(text)
  dispatchEditorAction({
    type: 'OPEN_CONFIRM_DIALOG',
    payload: {
      title: '先保存现在的作品吗？',
      content: formatIntlMessage('whetherKeepWorksDescription'),
      allowText: '不保存，直接打开',
      isDangerous: true,
      onConfirm: () => void openProject(text),
    },
  })
}

import { dispatchEditorAction, formatIntlMessage, selectCurrentScreen } from '#editor/editor.ts'
import { IconFont } from '#kit/IconFont.tsx'

import { askToDelete } from '../tellUser.ts'
import { useEditor } from '../useEditor.ts'

export function ScreenTabs() {
  const screens = useEditor(({ project }) => project.screens)
  const current = useEditor(selectCurrentScreen)
  const open = (index: number) =>
    dispatchEditorAction({ type: 'ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX', payload: { index } })
  const add = () => dispatchEditorAction({ type: 'ASYNC_CREATE_PROJECT_SCREEN', payload: {} })
  return (
    <nav className="screens">
      {screens.toArray().map(({ id, title }, index) => (
        <span key={id} className="screen-tab" aria-current={id === current?.id}>
          <button type="button" onClick={() => open(index)}>
            {title}
          </button>
          {id === current?.id && screens.size > 1 && (
            <button type="button" aria-label="删除屏幕" onClick={() => askToRemove(id, title)}>
              <IconFont type="icon-close" />
            </button>
          )}
        </span>
      ))}
      <button type="button" className="add-screen" aria-label="添加屏幕" onClick={add}>
        <IconFont type="icon-page-add" />
      </button>
    </nav>
  )
}

const askToRemove = (screenId: string, title: string) =>
  askToDelete(
    `${formatIntlMessage('deleteScreen')}“${title}”`,
    formatIntlMessage('deleteScreenTips'),
    () => dispatchEditorAction({ type: 'ASYNC_REMOVE_PROJECT_SCREEN', payload: { screenId } }),
  )

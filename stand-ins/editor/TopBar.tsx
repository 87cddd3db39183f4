import { useEffect, useReducer } from 'react'

import { dispatchEditorAction, Tamber } from '#editor/editor.ts'
import { IconFont } from '#kit/IconFont.tsx'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'
import { ToviInput } from '#kit/ToviInput.tsx'

import { saveWork } from './saveWork.ts'
import { ScreenTabs } from './ScreenTabs.tsx'
import { useEditor } from './useEditor.ts'
import { WorkMenu } from './WorkMenu.tsx'

export const TopBar = () => (
  <header className="top-bar">
    <WorkMenu />
    <Title />
    <SaveState />
    <ScreenTabs />
    <UndoButtons />
    <PlayButton />
  </header>
)

function Title() {
  const title = useEditor(({ project }) => project.title)
  const rename = (text: string) => {
    if (text && text !== title) {
      dispatchEditorAction({ type: 'ASYNC_CHANGE_PROJECT_TITLE', payload: { title: text } })
    }
  }
  return (
    <ToviInput
      className="title"
      defaultValue={title}
      dependency={title}
      maxLength={50}
      isTrimmed
      onBlur={rename}
    />
  )
}

function SaveState() {
  const isSaving = useEditor(({ common }) => common.projectSaveProgressDialog.visible)
  const isModified = useEditor(({ common }) => common.isProjectModified)
  const isSaved = useEditor(({ common }) => Boolean(common.lastSavedTime))
  if (isSaving) return <span className="save-state">正在保存…</span>
  if (!isModified && isSaved) return <span className="save-state">已保存</span>
  return <ToviButton onClick={() => void saveWork()}>保存</ToviButton>
}

function UndoButtons() {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useEditor(({ project }) => project.currentScreenIndex)
  useEffect(() => {
    const workspace = Tamber.mainWorkspace
    const listener = workspace?.add_change_listener(redraw)
    return () => listener && workspace?.remove_change_listener(listener)
  }, [])
  const workspace = Tamber.mainWorkspace
  return (
    <div className="undo">
      <button
        type="button"
        aria-label="撤销"
        disabled={!workspace?.get_undo_stack().length}
        onClick={() => workspace?.undo(false)}
      >
        <IconFont type="icon-page-undo" />
      </button>
      <button
        type="button"
        aria-label="重做"
        disabled={!workspace?.get_redo_stack().length}
        onClick={() => workspace?.undo(true)}
      >
        <IconFont type="icon-page-redo" />
      </button>
    </div>
  )
}

function PlayButton() {
  const isPlaying = useEditor(({ project }) => project.playing)
  return isPlaying ? (
    <ToviButton
      className="play"
      icon="icon-page-stop"
      onClick={() => dispatchEditorAction({ type: 'STOP_PLAYING_PROJECT' })}
    >
      停止
    </ToviButton>
  ) : (
    <ToviButton
      className="play"
      type="primary"
      icon="icon-page-play"
      onClick={() => dispatchEditorAction({ type: 'ASYNC_PLAY_PROJECT', payload: {} })}
    >
      运行
    </ToviButton>
  )
}

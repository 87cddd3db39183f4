import { useEffect } from 'react'

import { workspaceManager } from '#editor/editor.ts'

import { useEditor } from '../useEditor.ts'
import { useWorkspace } from './useWorkspace.ts'

import './blocks.css'

/** Covers the place for blocks while it can't show those of the screen: what one built there would be lost. */
export function UnreadableBlocks() {
  const workspace = useWorkspace()
  const isOpen = useEditor(({ common }) => common.isProjectFinishedOpen)
  const isHidden = isOpen && !workspaceManager.isCurrentScreenShown()
  useEffect(() => {
    if (!isHidden) return
    workspace?.set_hotkey_enable(false)
    return () => workspace?.set_hotkey_enable(true)
  }, [workspace, isHidden])
  if (!isHidden) return null
  return (
    <p role="alert" className="unreadable-blocks">
      <strong>这个屏幕的积木显示不出来</strong>
      它们还在作品里，保存也不会丢。可以先做别的屏幕。
    </p>
  )
}

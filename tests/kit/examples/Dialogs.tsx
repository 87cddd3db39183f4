/*
 * Shows the two ways to a dialog: one that is drawn here and follows local state, and questions
 * that are handed to the shared `dialogQueue`. Every way out of the first only sets `isVisible` to
 * false, and what was typed is not read.
 */
import { useState } from 'react'

import { dialogQueue } from '#kit/dialogs/dialogQueue.tsx'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'
import { ToviDialog } from '#kit/surfaces/ToviDialog.tsx'
import { ToviInput } from '#kit/ToviInput.tsx'

export function Dialogs() {
  const [isVisible, setVisible] = useState(false)
  const close = () => setVisible(false)
  return (
    <div className="example-row">
      <ToviButton onClick={() => setVisible(true)}>重命名</ToviButton>
      <ToviButton onClick={askThreeTimes}>提问</ToviButton>
      <ToviDialog
        visible={isVisible}
        withPortal
        maskClosable
        title="重命名屏幕"
        onClose={close}
        footer={
          <>
            <ToviButton type="light" onClick={close}>
              取消
            </ToviButton>
            <ToviButton type="primary" onClick={close}>
              确定
            </ToviButton>
          </>
        }
      >
        <ToviInput defaultValue="首页" clearButtonVisible />
      </ToviDialog>
    </div>
  )
}

function askThreeTimes() {
  // All three are added in one go and come one after another in this order.
  dialogQueue.appendDialog({
    title: '删除“排行榜”？',
    content: '屏幕上的控件和积木会一起删除，删除后不能恢复。',
    allowText: '删除',
    isDangerous: true,
  })
  dialogQueue.appendDialog({
    title: '保存对作品的修改？',
    content: '不保存的话，上次保存以后的修改会丢失。',
    allowText: '保存',
    denyText: '不保存',
    // The only question with a third button, whose handler calls the queue's `openDialog` itself.
    onDeny: () => dialogQueue.openDialog(),
  })
  dialogQueue.appendDialog({
    title: '数据源不存在',
    content: '以下控件绑定的云数据源发生异常，请重新绑定：列表浏览框1',
    allowText: '我知道了',
    cancelBtnVisible: false,
  })
}

import { writeStoredText } from '#base/storage.ts'
import { dispatchEditorAction, formatIntlMessage } from '#editor/editor.ts'
import { ConfirmDialog } from '#kit/dialogs/ConfirmDialog.tsx'

interface CloudDatabaseGuideProps {
  goOn: () => void
  cancel: () => void
}

/** Once is enough: who has gone on from here doesn't see it again. */
export function CloudDatabaseGuide({ goOn, cancel }: CloudDatabaseGuideProps) {
  const answer = (handle: () => void) => () => {
    const payload = { visible: false, type: '', callback: () => {} }
    dispatchEditorAction({ type: 'SHOW_CLOUD_DB_PUBLISH_DIALOG', payload })
    handle()
  }
  return (
    <ConfirmDialog
      title="云数据库有两份数据"
      content="你在编辑器里用的是测试数据。发布时会把它复制成正式数据，大家玩的时候用的是那一份，不会动到你的测试数据。"
      allowText={formatIntlMessage('cloudDBPublishDialog.then')}
      onConfirm={answer(() => {
        writeStoredText('cloudDBPublishGuide', 'true')
        goOn()
      })}
      onCancel={answer(cancel)}
    />
  )
}

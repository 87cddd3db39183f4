import { useEffect, useState } from 'react'

import { dispatchEditorAction, formatIntlMessage } from '#editor/editor.ts'

import { PageDialog } from '../controls/PageDialog.tsx'
import { useEditor } from '../useEditor.ts'
import { CloudDatabaseGuide } from './CloudDatabaseGuide.tsx'
import type { Publication } from './publish.ts'
import { PublishedApp } from './PublishedApp.tsx'
import { PublishForm } from './PublishForm.tsx'

import './publishDialog.css'

/** Gives the app to people who only play it. */
export function PublishDialog({ close }: { close: () => void }) {
  const guide = useEditor(({ common }) => common.cloudDBPublishDialogInfo)
  const [isReady, setReady] = useState(false)
  const [published, setPublished] = useState<Publication>()
  useEffect(() => {
    // Without a title the editor looks anew for what the app is called by now.
    dispatchEditorAction({ type: 'SET_PROJECT_SHARE_INFO', payload: { title: '' } })
    const callback = () => setReady(true)
    dispatchEditorAction({ type: 'ASYNC_GET_PROJECT_SHARE_INFO', payload: { callback } })
  }, [])
  if (guide.visible) return <CloudDatabaseGuide goOn={guide.callback} cancel={close} />
  return (
    <PageDialog
      title={published ? formatIntlMessage('Publish.publishSuccess') : '发布作品'}
      className="publish"
      close={close}
    >
      {published && <PublishedApp {...published} />}
      {!published && !isReady && <p>正在准备…</p>}
      {!published && isReady && <PublishForm onPublished={setPublished} />}
    </PageDialog>
  )
}

// What users are told of the work's data in the cloud.
import type { MessageValues } from '#base/messages.ts'
import { formatRichMessage } from '#base/richMessage.ts'
import {
  openConfirmDialog,
  openSignInDialog,
  showCommonToastInfo,
  updateCheckedTimestamp,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import type { CloudBinding } from '#editor/store/widgets/cloudReferences.ts'
import { dialogQueue } from '#kit/dialogs/dialogQueue.tsx'
import type { WidgetRecord } from '#work/records.ts'

import './notices.css'

/**
 * Puts what users should know about cloud data into dialogs and short messages. The sign-in
 * offers, the waiting notice and the dialog on removed sources are dispatched to the store, while
 * source errors, exceeded limits and general information are appended to the dialog queue. The
 * dialogs that name widgets share one builder for their title, list and single button.
 */
type Widgets = readonly WidgetRecord[]

/**
 * Takes the keys of texts, not the texts, and looks them up when the dialog is opened. The void
 * operator drops the result of the dispatch, so callers get nothing back.
 */
const offerSignIn = (title: string, content: string, allowText: string, cancelText: string) =>
  void dispatchEditorAction(
    openConfirmDialog({
      title: getEditorMessage(title),
      content: getEditorMessage(content),
      allowText: getEditorMessage(allowText),
      cancelText: getEditorMessage(cancelText),
      // The sign-in dialog opens only once the user confirms.
      onConfirm: () => dispatchEditorAction(openSignInDialog()),
    }),
  )

export const showCloudSpaceLoginDialog = () =>
  offerSignIn(
    'cloudSpace.NotLoginTitle',
    'cloudSpace.notLoginDescription',
    'cloudSpace.login',
    'cloudSpace.cancelLogin',
  )

export const showCloudDbLoginDialog = () =>
  offerSignIn(
    'cloudDbUserNotLoginTitle',
    'cloudDbUserNotLoginDescription',
    'cloudDbUserLogin',
    'cloudDbUserCancelLogin',
  )

export const tellCloudDataWait = () =>
  void dispatchEditorAction(
    showCommonToastInfo({
      type: 'error',
      duration: 5000,
      message: '现在连不上云空间，用到云数据的控件会在下次保存时接上',
    }),
  )

export const showRemovedDataSourcesDialog = (widgets: Widgets) =>
  void dispatchEditorAction(
    openConfirmDialog({
      ...listWidgets(getEditorMessage('cloudSpace.dataSourceNotExistDesc'), widgets),
      // The time is read inside the callback, so it is the moment of confirming and not that of
      // opening the dialog.
      onConfirm: () => dispatchEditorAction(updateCheckedTimestamp(Date.now())),
    }),
  )

/** The reason is the key of a text, or the service's own words. */
export function queueDataSourceErrorDialog(reason: string, widgets: Widgets): void {
  // When the lookup gives no text for the reason, the reason itself is shown.
  const explained = getEditorMessage(reason) || reason
  const title = `以下控件绑定的云数据源发生异常(${explained})，请重新绑定`
  dialogQueue.appendDialog(listWidgets(title, widgets))
}

export function queueDataSourceLimitDialog(kind: CloudBinding['kind'], widgets: Widgets): void {
  // Only the name of the kind differs; it is looked up first and then put into the shared title as
  // its type value.
  const name = kind === 'dictionary' ? 'cloudSpace.cloudDict' : 'cloudSpace.cloudTable'
  const values = { type: getEditorMessage(name) }
  const title = getEditorMessage('cloudSpace.dataSourceExceedLimitError', values)
  dialogQueue.appendDialog(listWidgets(title, widgets))
}

/**
 * Gives the dialog's fields without opening it, so that one caller can add its own onConfirm and
 * others can hand the fields straight to the queue. Items are keyed by widget id, since titles may
 * repeat. With the cancel button hidden, the know button is the one choice offered.
 */
const listWidgets = (title: string, widgets: Widgets) => ({
  title,
  content: (
    <ul className="removedCloudDBWrapper">
      {widgets.map((widget) => (
        <li key={widget.id} className="removedCloudDB">
          <span className="removedDBName">{widget.title}</span>
        </li>
      ))}
    </ul>
  ),
  allowText: getEditorMessage('know'),
  cancelBtnVisible: false,
})

/** Both texts are given by their keys. */
export const queueInformation = (title: string, content: string, values?: MessageValues) =>
  void dialogQueue.appendDialog({
    title: formatRichMessage(title),
    content: formatRichMessage(content, values),
    className: 'cloud-information',
    allowText: '确认',
    cancelBtnVisible: false,
  })

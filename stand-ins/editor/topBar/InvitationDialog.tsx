import { AddressField } from '../controls/AddressField.tsx'
import { PageDialog } from '../controls/PageDialog.tsx'

export interface Invitation {
  address: string
  /** Other computers can open it, too. */
  isForNetwork: boolean
}

interface InvitationDialogProps {
  invitation: Invitation
  close: () => void
}

export function InvitationDialog({
  invitation: { address, isForNetwork },
  close,
}: InvitationDialogProps) {
  return (
    <PageDialog title="一起编辑" close={close}>
      {isForNetwork
        ? '把这个地址发给和你连着同一个网络的小伙伴，他一打开，你们就能同时做这个作品。'
        : '在另一个窗口里打开这个地址，两边就能同时做这个作品。'}
      <AddressField address={address} />
      {!isForNetwork && (
        <p>
          想让别的电脑也能打开，就用 <code>npm start -- --host</code> 启动 Tovi。
        </p>
      )}
      {/* Without an opener it is somebody else's window, with a storage of its own. */}
      <a href={address} target="_blank" rel="noopener" onClick={close}>
        先自己开一个窗口试试
      </a>
    </PageDialog>
  )
}

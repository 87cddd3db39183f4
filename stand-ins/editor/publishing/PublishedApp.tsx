import { AddressField } from '../controls/AddressField.tsx'
import type { Publication } from './publish.ts'

export const PublishedApp = ({ address, qrCode }: Publication) => (
  <>
    {qrCode ? (
      <figure>
        <img src={qrCode} alt="二维码" />
        <figcaption>用手机扫一扫就能玩。手机要和这台电脑连着同一个网络。</figcaption>
      </figure>
    ) : (
      <p>
        现在只有这台电脑能打开这个地址。想让手机也能玩，就用 <code>npm start -- --host</code> 启动
        Tovi，再发布一次。
      </p>
    )}
    <AddressField address={address} />
    <a href={address} target="_blank" rel="noopener">
      打开看看
    </a>
  </>
)

/*
 * Shows four strips with fixed texts; the first names no type, and only the last has a close icon.
 */
import { ToviAlert } from '#kit/surfaces/ToviAlert.tsx'

export const Alerts = () => (
  <div style={{ display: 'grid', gap: 8 }}>
    <ToviAlert message="作品每隔一分钟自动保存。" />
    <ToviAlert type="success" message="发布成功，快分享给朋友吧！" />
    <ToviAlert type="error" message="网络不太好，保存失败，请检查网络后再试一次。" />
    <ToviAlert type="plain" message="没有图标的提示" showCloseIcon />
  </div>
)

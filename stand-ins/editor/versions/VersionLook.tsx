import type { SavedVersion } from './savedVersions.ts'

import './versionLook.css'

/** By these people tell one from another. */
export const VersionLook = ({ name, preview_url, saved_at }: SavedVersion) => (
  <span className="version-look">
    <img src={preview_url} alt="" loading="lazy" />
    <strong>{name}</strong>
    <time>{timeFormat.format(saved_at)}</time>
  </span>
)

export const timeFormat = new Intl.DateTimeFormat('zh-CN', {
  month: 'long',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
})

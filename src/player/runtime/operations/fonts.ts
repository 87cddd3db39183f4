import { loadFontFace } from '#base/loaders.ts'
import type { FontFileRecord } from '#work/records.ts'

/** Starts to load the work's fonts. Texts show in the fallback font until theirs has come. */
export function initializeFontFamily(fonts: Record<string, FontFileRecord> = {}): void {
  for (const [id, { cdnUrl }] of Object.entries(fonts)) {
    if (cdnUrl) loadFontFace(id, cdnUrl).catch(() => {})
  }
}

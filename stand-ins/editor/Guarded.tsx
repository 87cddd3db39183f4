import type { ReactNode } from 'react'

import { WidgetBoundary } from '#kit/WidgetBoundary.tsx'

import { showFailure } from './notices/tellUser.ts'
import { useEditor } from './useEditor.ts'

/**
 * Widgets of others may bring what a part of the page can't draw. The rest stays then, and with it the
 * button that saves. Each change gives the part a new chance.
 */
export function Guarded({ children }: { children: ReactNode }) {
  const shown = useEditor(({ project, common }) =>
    [
      project.id,
      project.currentScreenIndex,
      project.selectedWidgetId,
      common.editAreaUpdatedAt,
      common.previewAreaUpdatedAt,
    ].join(),
  )
  const tell = () => showFailure('这里有一部分显示不出来。作品还在，可以照常保存')
  return (
    <WidgetBoundary drawn={shown} onFailure={tell}>
      {children}
    </WidgetBoundary>
  )
}

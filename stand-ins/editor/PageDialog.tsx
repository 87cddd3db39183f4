import type { ReactNode } from 'react'

import { HotkeyBinding, HotkeyScope } from '#kit/hotkeys/HotkeyScope.tsx'
import { ToviDialog } from '#kit/surfaces/ToviDialog.tsx'

interface PageDialogProps {
  title: string
  className: string
  /** Without it the dialog stays until it has done its work. */
  close?: (() => void) | undefined
  children: ReactNode
}

/** Escape closes it, too, unless a question lies over it. */
export function PageDialog({ title, className, close, children }: PageDialogProps) {
  const closeByKey = () => !document.querySelector('.tovi-confirm-dialog') && close?.()
  return (
    <ToviDialog
      visible
      withPortal
      title={title}
      className={className}
      showCloseButton={Boolean(close)}
      onClose={() => close?.()}
    >
      <HotkeyScope useCapture>
        <HotkeyBinding keys="escape" callback={closeByKey} />
      </HotkeyScope>
      {children}
    </ToviDialog>
  )
}

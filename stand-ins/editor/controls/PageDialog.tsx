import type { ReactNode } from 'react'

import { classNames } from '#kit/classNames.ts'
import { ToviDialog } from '#kit/surfaces/ToviDialog.tsx'
import { useEscape } from '#kit/useEscape.ts'

import './pageDialog.css'

interface PageDialogProps {
  title: string
  className?: string
  /** Without `close` the dialog stays until it has done its work. */
  close?: (() => void) | undefined
  children: ReactNode
}

export function PageDialog({ title, className, close, children }: PageDialogProps) {
  useEscape(() => close?.())
  return (
    <ToviDialog
      visible
      withPortal
      title={title}
      className={classNames('page-dialog', className)}
      showCloseButton={Boolean(close)}
      onClose={() => close?.()}
    >
      {children}
    </ToviDialog>
  )
}

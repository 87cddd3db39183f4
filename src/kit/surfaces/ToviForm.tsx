import type { ReactNode } from 'react'

import { classNames } from '../classNames.ts'

import './form.css'

interface ToviFormProps {
  className?: string
  children?: ReactNode
}

export const ToviForm = ({ className, children }: ToviFormProps) => (
  <div className={classNames('tovi-form', className)}>{children}</div>
)

interface ToviFormItemProps {
  label?: ReactNode
  labelWidth?: number | string
  align?: 'horizontal' | 'vertical'
  className?: string
  children?: ReactNode
}

export const ToviFormItem = ({
  label,
  labelWidth,
  align = 'horizontal',
  className,
  children,
}: ToviFormItemProps) => (
  <div className={classNames('tovi-form-item', className, `tovi-form-item-${align}`)}>
    {label && (
      <p className="tovi-form-item-label" style={{ width: labelWidth }}>
        {label}
      </p>
    )}
    <div className="tovi-form-item-content">{children}</div>
  </div>
)

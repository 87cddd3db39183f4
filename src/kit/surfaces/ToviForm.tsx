import { type ReactNode, useId } from 'react'

import { classNames } from '../classNames.ts'
import { FieldLabelId } from '../useFieldName.ts'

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

export function ToviFormItem({
  label,
  labelWidth,
  align = 'horizontal',
  className,
  children,
}: ToviFormItemProps) {
  const labelId = useId()
  return (
    <div className={classNames('tovi-form-item', className, `tovi-form-item-${align}`)}>
      {label && (
        <p id={labelId} className="tovi-form-item-label" style={{ width: labelWidth }}>
          {label}
        </p>
      )}
      <div className="tovi-form-item-content">
        <FieldLabelId.Provider value={label ? labelId : undefined}>
          {children}
        </FieldLabelId.Provider>
      </div>
    </div>
  )
}

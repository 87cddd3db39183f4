import { useRef, useState } from 'react'

import { ToviButton } from '#kit/surfaces/ToviButton.tsx'
import { ToviInput, type ToviInputHandle } from '#kit/ToviInput.tsx'

import './addressField.css'

/** An address to send to somebody. */
export function AddressField({ address }: { address: string }) {
  const field = useRef<ToviInputHandle>(null)
  const [isCopied, setCopied] = useState(false)
  const copy = () => {
    field.current?.input?.select()
    // Pages that come from another computer in the network have no other way.
    setCopied(document.execCommand('copy'))
  }
  return (
    <div className="address-field">
      <ToviInput aria-label="链接" ref={field} value={address} readOnly />
      <ToviButton onClick={copy}>{isCopied ? '已复制' : '复制'}</ToviButton>
    </div>
  )
}

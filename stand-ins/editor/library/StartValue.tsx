import { useEffect, useRef, useState } from 'react'

import { formatPrintValue, isPlainObject, toText } from '#base/values.ts'
import { IconFont } from '#kit/IconFont.tsx'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'
import { ToviInput } from '#kit/ToviInput.tsx'
import { getUniqueName } from '#work/uniqueNames.ts'

import { NameInput } from './NameInput.tsx'

interface Props {
  value: unknown
  change: (value: unknown) => void
}

/** What a variable, list or dictionary holds when the app starts. */
export function StartValue({ value, change }: Props) {
  const [isOpen, setOpen] = useState(false)
  if (!isCollection(value)) return <PlainValue value={value} change={change} />
  return (
    <>
      <ToviButton shape="square" onClick={() => setOpen(!isOpen)}>
        {Object.keys(value).length}项
      </ToviButton>
      {isOpen && <Items value={value} change={change} />}
    </>
  )
}

type Collection = readonly unknown[] | Readonly<Record<string, unknown>>

const isCollection = (value: unknown): value is Collection =>
  Array.isArray(value) || isPlainObject(value)

function Items({ value, change }: Props & { value: Collection }) {
  const isList = Array.isArray(value)
  const items = Object.entries(value)
  const keys = items.map(([key]) => key)
  const store = (changed: [string, unknown][]) =>
    change(isList ? changed.map(([, item]) => item) : Object.fromEntries(changed))
  const replace = (index: number, item: [string, unknown]) =>
    store(items.map((old, at) => (at === index ? item : old)))
  const list = useRef<HTMLUListElement>(null)
  const isAdding = useRef(false)
  const add = () => {
    isAdding.current = true
    store([...items, [getUniqueName('键', keys), '']])
  }
  useEffect(() => {
    if (!isAdding.current) return
    isAdding.current = false
    const field = list.current?.querySelector<HTMLInputElement>('li:nth-last-child(2) input')
    field?.focus()
    field?.select()
    // One mostly adds several.
    list.current?.lastElementChild?.scrollIntoView({ block: 'nearest' })
  }, [items.length])
  return (
    <ul ref={list} className="items">
      {items.map(([key, item], index) => (
        // Not the key: who has changed it goes on to the value.
        <li key={index}>
          {isList ? (
            <small>{index + 1}</small>
          ) : (
            <NameInput
              name={key}
              findFault={(typed) => keys.includes(typed) && 'object.keyRepeat'}
              rename={(typed) => replace(index, [typed, item])}
            />
          )}
          <PlainValue value={item} change={(typed) => replace(index, [key, typed])} />
          <button
            type="button"
            aria-label="删除"
            onClick={() => store(items.filter((_, at) => at !== index))}
          >
            <IconFont type="icon-close" />
          </button>
        </li>
      ))}
      <li>
        <ToviButton icon="icon-page-add" onClick={add}>
          加一项
        </ToviButton>
      </li>
    </ul>
  )
}

/** Programs alone put lists into lists. */
const PlainValue = ({ value, change }: Props) => (
  <ToviInput
    defaultValue={formatPrintValue(value)}
    dependency={value}
    readOnly={isCollection(value)}
    onBlur={(typed) => typed !== toText(value) && !isCollection(value) && change(readValue(typed))}
  />
)

/** What is written like a number is one. */
function readValue(typed: string): string | number {
  const number = Number(typed)
  return Number.isFinite(number) && String(number) === typed ? number : typed
}

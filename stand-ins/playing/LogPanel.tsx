import { useLayoutEffect, useRef, type ReactNode } from 'react'

import type { BlockPlace, LogLine } from './report.ts'

import './report.css'

interface Props {
  lines: LogLine[]
  clear: () => void
  /** Leads to the faulty block. Missing where the page has no blocks. */
  wayTo?: (place: BlockPlace) => ReactNode
}

export function LogPanel({ lines, clear, wayTo }: Props) {
  const list = useRef<HTMLOListElement>(null)
  const followsEnd = useRef(true)
  useLayoutEffect(() => {
    if (followsEnd.current) list.current?.scrollTo(0, list.current.scrollHeight)
  }, [lines])
  const noteScroll = () => {
    const { scrollTop, scrollHeight, clientHeight } = list.current!
    followsEnd.current = scrollTop + clientHeight > scrollHeight - 20
  }
  return (
    <section className="log">
      <h2>
        运行日志
        {lines.length > 0 && (
          <button type="button" onClick={clear}>
            清空
          </button>
        )}
      </h2>
      {lines.length === 0 && <p className="nothing">点一点手机里的按钮，这里会记下发生了什么</p>}
      <ol ref={list} onScroll={noteScroll}>
        {lines.map(({ number, time, level, source, text, place }) => (
          <li key={number} className={level}>
            <time>{time}</time>
            <p>
              {source && <b>{source}</b>} {text}
              {place && wayTo?.(place)}
            </p>
          </li>
        ))}
      </ol>
    </section>
  )
}

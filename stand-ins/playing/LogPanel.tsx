import { useLayoutEffect, useRef } from 'react'

import type { LogLine } from './report.ts'

import './report.css'

export function LogPanel({ lines, clear }: { lines: LogLine[]; clear: () => void }) {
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
        {lines.map(({ number, time, level, source, text }) => (
          <li key={number} className={level}>
            <time>{time}</time>
            <p>
              {source && <b>{source}</b>} {text}
            </p>
          </li>
        ))}
      </ol>
    </section>
  )
}

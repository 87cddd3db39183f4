import { classNames } from './classNames.ts'

import './iconFont.css'

interface Props {
  /** The id of a symbol in the page's icon sprite. */
  type: string
  className?: string
  spinning?: boolean
  /** Draws the symbol's first path in a colour or class of its own. */
  twoTone?: boolean
  subColor?: string
  subClassName?: string
}

/** A mark of ours, as large as the text around it and in its colour. */
export function IconFont({ type, className, spinning, twoTone, subColor, subClassName }: Props) {
  const symbol = twoTone ? document.getElementById(type) : null
  return (
    <span className={classNames('tovi-iconfont', spinning && 'tovi-iconfont-spin', className)}>
      <svg width="1em" height="1em" fill="currentColor" aria-hidden="true" focusable="false">
        {symbol ? (
          <svg viewBox={symbol.getAttribute('viewBox') ?? undefined}>
            {[...symbol.querySelectorAll('path')].map((path, index) => (
              <path
                key={index}
                d={path.getAttribute('d') ?? ''}
                {...(index === 0 && { fill: subColor, className: subClassName })}
              />
            ))}
          </svg>
        ) : (
          <use href={`#${type}`} />
        )}
      </svg>
    </span>
  )
}

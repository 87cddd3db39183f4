import { dispatchEditorAction, formatIntlMessage } from '#editor/editor.ts'
import { IconFont } from '#kit/IconFont.tsx'

import { describeValue } from '../../playing/report.ts'
import { useEditor } from '../useEditor.ts'

const kinds: Record<string, string | undefined> = {
  PRIMITIVE: '变量',
  LIST: '列表',
  DICT: '字典',
  TABLE_DATA_WIDGET: '表格',
}

/** All data of the work that plays. What somebody follows stands first. */
export function DataWatch({ screenTitle }: { screenTitle: string }) {
  const entries = useEditor(({ dataWatch }) => dataWatch.variableList)
  const screens = useEditor(({ project }) => project.screens)
  const follow = (id: string, value: boolean) => {
    for (const property of ['isWatching', 'selected'] as const) {
      dispatchEditorAction({
        type: 'UPDATE_DATA_WATCH_VARIABLE_PROPERTY',
        payload: { id, property, value },
      })
    }
  }
  return (
    <section className="data">
      <h2>
        数据 <small>{screenTitle}</small>
      </h2>
      {entries.size === 0 && <p className="nothing">这个作品没有变量</p>}
      <dl>
        {entries
          .sortBy(({ isWatching }) => !isWatching)
          .toArray()
          .map(({ id, type, name, screenId, value, isWatching }) => {
            const text = describeValue(type, value)
            const screen = screens.find((one) => one.id === screenId)
            return (
              <div key={id}>
                <dt>
                  <small>{[screen?.title, kinds[type] ?? '本地存储'].join(' ')}</small>{' '}
                  <span>{name}</span>
                </dt>
                {/* A new element for each new value, so that it lights up. */}
                <dd key={text}>{text}</dd>
                <button
                  type="button"
                  aria-label={formatIntlMessage(isWatching ? 'DataWatch.unpin' : 'DataWatch.pin')}
                  aria-pressed={isWatching}
                  onClick={() => follow(id, !isWatching)}
                >
                  <IconFont type="icon-page-pin" />
                </button>
              </div>
            )
          })}
      </dl>
    </section>
  )
}

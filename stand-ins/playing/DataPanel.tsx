import type { Report } from './report.ts'

import './report.css'

export const DataPanel = ({ report }: { report: Report }) => (
  <section className="data">
    <h2>
      数据 <small>{report.screenTitle}</small>
    </h2>
    {report.values.size === 0 && <p className="nothing">这个作品没有变量</p>}
    <dl>
      {[...report.values].map(([id, { kind, name, text }]) => (
        <div key={id}>
          <dt>
            <small>{kind}</small> <span>{name}</span>
          </dt>
          {/* A new element for each new value, so that it lights up. */}
          <dd key={text}>{text}</dd>
        </div>
      ))}
    </dl>
  </section>
)

import { useEffect, useRef, useState, type ReactNode } from 'react'

import type { RuntimeMessageId } from '#base/messages.ts'
import { settings } from '#base/settings.ts'
import { toText } from '#base/values.ts'
import { IconFont } from '#kit/IconFont.tsx'
import { runtimeLog } from '#player/core/runtimeLog.ts'
import type { WidgetRecord } from '#work/records.ts'

import { placeOf, widgetElement } from '../shared/widgetElement.ts'
import loadFailedPicture from './loadFailed.svg'
import { urlProbeQueue, type ProbeResult } from './urlProbeQueue.ts'
import {
  isHttpBlocked,
  isInvalidUrl,
  isRefusedUrl,
  WEB_VIEW_SIZE_RANGE,
  type WebViewAttributes,
} from './webViewModel.ts'
import {
  emitWebViewWidgetLoaded,
  emitWebViewWidgetLoadError,
  emitWebViewWidgetStartLoad,
} from './webViewOperations.ts'

import './webView.css'

export function WebPageView({ widget }: { widget: WidgetRecord }) {
  const { url, disabled, refreshTimestamp } = widget.attributes as WebViewAttributes
  const { minWidth, maxWidth, minHeight, maxHeight } = WEB_VIEW_SIZE_RANGE
  return (
    <div
      {...widgetElement(widget, 'web-view')}
      data-min-width={minWidth}
      data-max-width={maxWidth}
      data-min-height={minHeight}
      data-max-height={maxHeight}
      style={{ ...placeOf(widget), ...WEB_VIEW_SIZE_RANGE }}
    >
      {disabled && <div className="web-view-cover web-view-lock" />}
      {url ? (
        <WebFrame
          id={widget.id}
          type={widget.type}
          url={toText(url)}
          refreshTimestamp={refreshTimestamp}
        />
      ) : (
        <EmptyPage />
      )}
    </div>
  )
}

function EmptyPage() {
  return (
    <div className="web-view-empty">
      <p>
        <IconFont type="icon-net" />
        <span>{settings.publicSiteAddress}</span>
      </p>
    </div>
  )
}

interface FrameProps {
  id: string
  type: string
  url: string
  refreshTimestamp?: number
}

function WebFrame({ id, type, url, refreshTimestamp = 0 }: FrameProps) {
  const isBlocked = isHttpBlocked(url)
  // Of the address shown; none while the answer is to come.
  const [answer, setAnswer] = useState<{ result: ProbeResult; time: number }>()
  const probedUrl = useRef('')

  useEffect(() => {
    probedUrl.current = isBlocked ? '' : url
    if (isBlocked) return
    const tell = (emit: (id: string) => void, message: RuntimeMessageId) => {
      emit(id)
      runtimeLog.playerWidgetLog({ widgetId: id, widgetType: type, message })
    }
    tell(emitWebViewWidgetStartLoad, 'onWebViewUrlStartLoad')
    urlProbeQueue.execute(url, (result) => {
      // The program hears of every address, the view only of the address that it still shows.
      if (probedUrl.current === url) setAnswer({ result, time: Date.now() })
      if (result === 'success') tell(emitWebViewWidgetLoaded, 'onWebViewUrlLoaded')
      else tell(emitWebViewWidgetLoadError, 'onWebViewUrlLoadError')
    })
    return () => setAnswer(undefined)
  }, [id, type, url, isBlocked])

  // A refresh probes nothing: the notice would stay over a page that has come back.
  const hasFailed = answer?.result === 'fail' && answer.time > refreshTimestamp
  const explanation = explanationOf(url, hasFailed)
  return (
    <>
      {explanation ? (
        <div className="web-view-cover web-view-notice">
          <img src={loadFailedPicture} alt="failed" />
          <strong>加载失败</strong>
          <p>{explanation}</p>
        </div>
      ) : (
        !answer && <div className="web-view-cover web-view-loading" />
      )}
      {!isBlocked && !isInvalidUrl(url) && (
        <iframe
          key={refreshTimestamp}
          id="iframe"
          title="tovi"
          sandbox="allow-scripts allow-same-origin allow-forms"
          scrolling="auto"
          src={url}
        />
      )}
    </>
  )
}

function explanationOf(url: string, hasFailed: boolean): ReactNode {
  if (isInvalidUrl(url)) return '你输入的网址有错误，请输入正确的网址'
  if (isRefusedUrl(url)) return '你输入的网址做了限制无法打开，可在手机端正常打开'
  if (isHttpBlocked(url)) {
    return '由于浏览器安全策略，http://开头的网址无法在浏览器预览，可在手机端正常打开'
  }
  if (!hasFailed) return undefined
  return (
    <>
      请检查是否输入正确的网址，
      <br />
      如果网址正确，请尝试在手机端打开
    </>
  )
}

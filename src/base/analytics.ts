// How the product is used. Loaded after the first screen; a failure here never reaches the user.
import type { AnalyticsInstance, AnalyticsPlugin } from 'analytics'

import { isNativeShell } from './platform.ts'
import { detectEnvironment, settings } from './settings.ts'
import { parseUrlQuery } from './urls.ts'

const MAX_TEXT_LENGTH = 5000

let client: Promise<AnalyticsInstance> | undefined

/** Counts this page view and those that follow without a reload. */
export async function startAnalytics(): Promise<void> {
  if (settings.analyticsAddress) await (client ??= start()).catch(reportOwnFailure)
}

/** Keys arrive in snake case: widgetType as widget_type. */
export function trackEvent(name: string, properties: Record<string, unknown> = {}): void {
  if (!settings.analyticsAddress) return
  const renamed = Object.entries(properties).map(([key, value]) => [
    key.replace(/[A-Z]/g, (letter) => '_' + letter).toLowerCase(),
    value,
  ])
  client ??= start()
  client
    .then((analytics) => analytics.track(name, Object.fromEntries(renamed)))
    .catch(reportOwnFailure)
}

async function start(): Promise<AnalyticsInstance> {
  const { default: Analytics } = await import('analytics')
  const analytics = Analytics({ app: 'Mintleaf', plugins: [makeSender()] })
  onAddressChange(() => void analytics.page())
  await analytics.page()
  return analytics
}

function makeSender(): AnalyticsPlugin {
  const isTest = ['development', 'test'].includes(detectEnvironment())
  const address = `${settings.analyticsAddress}?project=${isTest ? 'default' : 'production'}`
  const isLogged = Boolean(parseUrlQuery(location.href).showSensorsLog)
  const pageProperties = {
    $app_id: location.host,
    $app_name: 'Mintleaf',
    product_name: 'Mintleaf',
    page: getPageKind(),
  }
  const send = (event: string, properties: object) => {
    const record = { event, time: Date.now(), properties: { ...properties, ...pageProperties } }
    if (isLogged) console.log('analytics', record)
    const text = JSON.stringify(record, (_, value: unknown) =>
      typeof value === 'string' ? value.slice(0, MAX_TEXT_LENGTH) : value,
    )
    // The shell's web view may end before a beacon has left.
    if (isNativeShell())
      fetch(address, { method: 'POST', mode: 'no-cors', body: text }).catch(() => {})
    else navigator.sendBeacon(address, text)
  }
  return {
    name: 'tovi',
    track: ({ payload }: { payload: Payload }) => send(payload.event, payload.properties),
    page: ({ payload }: { payload: Payload }) => send('$pageview', payload.properties),
  }
}

interface Payload {
  event: string
  properties: object
}

function getPageKind(): string {
  if (location.pathname.includes('/player/')) return 'h5-player'
  return isNativeShell() ? settings.shellMarker + '-player' : 'editor'
}

function onAddressChange(changed: () => void): void {
  let address = location.href
  const check = () => {
    if (location.href !== address) changed()
    address = location.href
  }
  window.addEventListener('popstate', check)
  for (const name of ['pushState', 'replaceState'] as const) {
    // The browser tells nobody of these two.
    const change = history[name].bind(history)
    history[name] = (...args) => {
      change(...args)
      check()
    }
  }
}

const reportOwnFailure = (error: unknown) => console.error('analytics error', error)

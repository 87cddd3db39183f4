// Everything is read at the time of the call: the library loads without a page, too.

type Condition = string | number

const agent = () => (typeof navigator === 'undefined' ? '' : navigator.userAgent.toLowerCase())
const platform = () => (typeof navigator === 'undefined' ? '' : navigator.platform.toLowerCase())

/** "9" asks for exactly 9, ">=10" for 10 or more; no condition always holds. */
function compare_version(actual: number, condition?: Condition): boolean {
  const text = String(condition)
  const wanted = parseInt(/\d+/.exec(text)?.[0] ?? '')
  switch (/^[<>]=?/.exec(text)?.[0]) {
    case '<':
      return actual < wanted
    case '<=':
      return actual <= wanted
    case '>':
      return actual > wanted
    case '>=':
      return actual >= wanted
    default:
      return Number.isNaN(wanted) || actual === wanted
  }
}

function has_version(pattern: RegExp, condition?: Condition): boolean {
  const [, version] = pattern.exec(agent()) ?? []
  return version !== undefined && compare_version(Number(version), condition)
}

const ipad = (condition?: Condition): boolean => has_version(/ipad.*?os (\d+)/, condition)
function iphone(condition?: Condition): boolean {
  if (ipad() || !agent().includes('iphone')) return false
  const [, version = 1] = /iphone.*?os (\d+)/.exec(agent()) ?? []
  return compare_version(Number(version), condition)
}
const android_phone = (): boolean => /android/.test(agent()) && /mobile/.test(agent())

/** Where the page runs. Most tests take a version like "9" or ">=10". */
export const is = {
  compare_version,
  iphone,
  ipad,
  ios: (): boolean => ipad() || iphone(),
  android: (condition?: Condition): boolean =>
    condition === undefined
      ? agent().includes('android')
      : has_version(/android.+?(\d+)/, condition),
  ie: (condition?: Condition): boolean => has_version(/(?:msie |trident.*?; rv:)(\d+)/, condition),
  edge: (condition?: Condition): boolean => has_version(/edge\/(\d+)/, condition),
  safari: (condition?: Condition): boolean => has_version(/version\/(\d+).*safari/, condition),
  webkit: (): boolean => /webkit\/[\d.]/.test(agent()),
  firefox: (): boolean => /firefox\/[\d.]/.test(agent()),
  JavaFX: (): boolean => agent().includes('javafx'),
  Gecko: (): boolean => agent().includes('gecko'),
  android_phone,
  /** False for tablets. */
  mobile: (): boolean => iphone() || android_phone(),
  mac: (): boolean => platform().includes('mac'),
}

export const BrowserFeature = {
  get TOUCH_ENABLED(): boolean {
    return (
      'ontouchstart' in window ||
      'ontouchstart' in document.documentElement ||
      navigator.maxTouchPoints > 0
    )
  },
}

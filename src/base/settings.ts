// Where the services are, and what else a deployment decides.

const FILES_HERE = 'http://files.tovi.localhost:8787/'
const staticFileBase = given('STATIC_FILE_BASE', FILES_HERE)

/**
 * Each one can be given to the build as VITE_ and its name in capitals (VITE_SERVER_HOST).
 * By default everything is on the machine that the page came from. To Chromium all names that end in
 * ".localhost" mean its own one, so a page that came from an IP address finds the services there.
 */
export const settings = {
  // One production address for each service. The other environments have the same with a prefix.
  serverHost: given('SERVER_HOST', 'http://api.tovi.localhost:8787'),
  socketHost: given('SOCKET_HOST', 'http://rooms.tovi.localhost:8787'),
  /** The rooms' socket itself is on this port of that host: roomSocketAddress(). */
  roomSocketPort: given('ROOM_SOCKET_PORT', '9090'),
  openServiceHost: given('OPEN_SERVICE_HOST', 'http://open.tovi.localhost:8787'),
  apiOverseaServiceHost: given('API_OVERSEA_SERVICE_HOST', 'http://tokens.tovi.localhost:8787'),
  oTServerHost: given('OT_SERVER_HOST', 'http://coedit.tovi.localhost:8787'),
  oTSocketHost: given('OT_SOCKET_HOST', 'ws://coedit.tovi.localhost:8098'),

  apiQiniuHost: given('API_QINIU_HOST', 'http://upload.tovi.localhost:8787'),
  materialHosts: {
    prod: given('MATERIAL_HOST', 'http://material.tovi.localhost:8787'),
    test: given('MATERIAL_HOST_TEST', 'http://material-test.tovi.localhost:8787'),
    staging: given('MATERIAL_HOST_STAGING', 'http://material-staging.tovi.localhost:8787'),
    dev: given('MATERIAL_HOST_DEV', 'http://material-dev.tovi.localhost:8787'),
  },

  pid: given('PID', 'tovi0001'),
  /** Ten letters that the services know too; they are part of every signature. */
  signingKey: given('SIGNING_KEY', 'ToviPlayer'),

  /** Where uploaded files and our own pictures are served; ends in "/". */
  staticFileBase,
  /** The same for all that outlives the page: the address of a machine in its network changes. */
  lastingFileBase: givenToBuild('STATIC_FILE_BASE') || FILES_HERE,
  /** Where the uploader says that pictures and sounds are, and where people get them. Both end in "/". */
  uploadedFileBase: given('UPLOADED_FILE_BASE', staticFileBase),
  mainFileBase: given('MAIN_FILE_BASE', staticFileBase),
  /** Shown by image widgets of older works that have no picture. */
  defaultImageAddress: given(
    'DEFAULT_IMAGE_ADDRESS',
    staticFileBase + 'velamin/web/1.10.0/static/media/defaultImage.8392642c.svg',
  ),
  defaultInputBackgroundAddress: given(
    'DEFAULT_INPUT_BACKGROUND_ADDRESS',
    staticFileBase + 'tovi/image/default-input-background.png',
  ),
  defaultButtonBackgroundAddress: given(
    'DEFAULT_BUTTON_BACKGROUND_ADDRESS',
    staticFileBase + 'tovi/image/default-button-background.svg',
  ),
  /** Shown by buttons whose own icon is missing. */
  defaultButtonIconAddress: given(
    'DEFAULT_BUTTON_ICON_ADDRESS',
    staticFileBase + 'tovi/image/default-button-icon.svg',
  ),
  /** Stands for works whose first screen has no thumbnail. */
  defaultCoverAddress: given(
    'DEFAULT_COVER_ADDRESS',
    staticFileBase + 'tovi/image/default-cover.png',
  ),
  /** Sounds and cursors of the block workspace, in place of those in the build; ends in "/". */
  blockMediaBase: given('BLOCK_MEDIA_BASE', ''),
  /** Only code from below this address is fetched for extension widgets; ends in "/". */
  WIDGET_CATALOGUE_BASE: given(
    'WIDGET_CATALOGUE_BASE',
    'http://files.tovi.localhost:8787/mintleaf/extension-widgets/',
  ),
  /** The look of the rich-text extension widget. */
  richTextStylesheetAddress: given(
    'RICH_TEXT_STYLESHEET_ADDRESS',
    'http://files.tovi.localhost:8787/mintleaf/modules/quill/1.3.7/quill.snow.css',
  ),

  publicSiteAddress: given('PUBLIC_SITE_ADDRESS', 'http://tovi.localhost:8787'),
  ownServiceDomain: given('OWN_SERVICE_DOMAIN', 'tovi.localhost'),
  /** Well-known sites that no browser shows inside another page, each also with "www." before it. */
  unframedHosts: given(
    'UNFRAMED_HOSTS',
    'baidu.com,google.com,qq.com,v.qq.com,mi.com,taobao.com,zhihu.com',
  ).split(','),
  /** Programs may not open sockets to these. */
  blockedSocketHosts: given('BLOCKED_SOCKET_HOSTS', 'socket.tovi.localhost').split(','),

  /** The word by which the phone app's shell names itself in the user agent, in small letters. */
  shellMarker: given('SHELL_MARKER', 'tovishell'),

  usageReportAddress: given('USAGE_REPORT_ADDRESS', 'http://collect.tovi.localhost:8787'),
  // Nothing is collected until a deployment names the addresses of these two.
  /** Page views and events: https://host/sa */
  analyticsAddress: given('ANALYTICS_ADDRESS', ''),
  /** https://key@host/project, with a key of 32 hexadecimal digits */
  crashReportAddress: given('CRASH_REPORT_ADDRESS', ''),
}

export const releaseVersion = '1.20.0'

type Environment = 'prod' | 'test' | 'staging' | 'dev'

interface EnvironmentConfig {
  readonly env: Environment
  readonly serverHost: string
  readonly socketHost: string
  readonly openServiceHost: string
  readonly materialHost: string
  readonly oTServerHost: string
  readonly oTSocketHost: string
  readonly pid: string
  readonly productCode: string
}

interface PlayerEnvironmentConfig {
  readonly env: Environment
  readonly serverHost: string
  readonly openServiceHost: string
  readonly apiOverseaServiceHost: string
  readonly apiQiniuHost: string
  readonly pid: string
  readonly productCode: string
  readonly cdnPath: { readonly root: string; readonly playerUnstable: string }
}

/** The name that the page gives itself, else what its host name tells. */
export const detectEnvironment = (): string => namedByPage() ?? nameOfHost({ knowsIps: true })

/** The address of a service in an environment: its host name with that environment's prefix. */
export const addressIn = (env: Environment, productionAddress: string): string =>
  productionAddress.replace(/:\/\/(\[.*\]|[^:/]*)/, (start, host: string) =>
    isIpAddress(host) ? start : `://${HOST_PREFIXES[env]}${host}`,
  )

/** Rooms talk over a port of their own. */
export function roomSocketAddress(): string {
  const address = new URL(environmentConfig.socketHost)
  address.port = settings.roomSocketPort
  return address.origin
}

const HOST_PREFIXES = { prod: '', test: 'test-', staging: 'staging-', dev: 'dev-' }

const ENVIRONMENTS = new Map<string, Environment>([
  ['test', 'test'],
  ['press', 'test'],
  ['pressure', 'test'],
  ['staging', 'staging'],
  ['development', 'dev'],
  ['dev', 'dev'],
])

// Both read the page once, as it is when this file loads.
export const environmentConfig = buildEnvironmentConfig()
export const playerEnvironmentConfig = buildPlayerEnvironmentConfig()

function buildEnvironmentConfig(): EnvironmentConfig {
  const env = ENVIRONMENTS.get(detectEnvironment()) ?? 'prod'
  return {
    env,
    serverHost: addressIn(env, settings.serverHost),
    socketHost: addressIn(env, settings.socketHost),
    openServiceHost: addressIn(env, settings.openServiceHost),
    materialHost: settings.materialHosts[env],
    oTServerHost: addressIn(env, settings.oTServerHost),
    oTSocketHost: addressIn(env, settings.oTSocketHost),
    pid: settings.pid,
    productCode: 'mintleaf',
  }
}

function buildPlayerEnvironmentConfig(): PlayerEnvironmentConfig {
  // A player served from an IP address counts as production, unlike the editor.
  const env = ENVIRONMENTS.get(namedByPage() ?? nameOfHost({ knowsIps: false })) ?? 'prod'
  return {
    env,
    serverHost: addressIn(env, settings.serverHost),
    openServiceHost: addressIn(env, settings.openServiceHost),
    apiOverseaServiceHost: addressIn(env, settings.apiOverseaServiceHost),
    apiQiniuHost: settings.apiQiniuHost,
    pid: settings.pid,
    productCode: 'mintleaf',
    cdnPath: { root: 'tovi/', playerUnstable: 'tovi/player/unstable' },
  }
}

function namedByPage(): string | undefined {
  if (typeof document === 'undefined') return undefined
  const content = document.querySelector('meta[name="environment"]')?.getAttribute('content')
  // A page template that nobody filled in still holds the placeholder.
  return content && content !== '__ENVIRONMENT__' && content !== 'undefined' ? content : undefined
}

function nameOfHost({ knowsIps }: { knowsIps: boolean }): string {
  const host = getPageHost()
  const isDevelopment =
    host.startsWith('dev') || host === 'localhost' || (knowsIps && isIpAddress(host))
  if (isDevelopment) return 'development'
  return ['test', 'staging', 'press'].find((name) => host.startsWith(name)) ?? 'production'
}

function getPageHost(): string {
  return typeof location === 'undefined' ? '' : location.hostname
}

function isIpAddress(host: string): boolean {
  return /^(\d{1,3}(\.\d{1,3}){3}|\[.*\])$/.test(host)
}

function given(name: string, byDefault: string): string {
  const host = getPageHost()
  const isFromNetwork = isIpAddress(host)
  const here = isFromNetwork
    ? byDefault.replace(/([\w-]+\.)*tovi\.localhost(?=:)/, host)
    : byDefault
  return givenToBuild(name) || here
}

function givenToBuild(name: string): string | undefined {
  const environment = import.meta.env as Record<string, string | undefined> | undefined
  return environment?.['VITE_' + name]
}

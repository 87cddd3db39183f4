// What the phone's shell offers to the page. Each plugin is listed under the name by which the page
// finds it. The stand-in shell implements the same interfaces.

type Answer<Value = void> = (value: Value) => void
type Failed = (failure: unknown) => void

export interface ShellPlugins {
  'cordova.plugin.http': HttpPlugin
  'cordova.plugins.brightness': BrightnessPlugin
  'cordova.plugins.magnetometer': MagnetometerPlugin
  'cordova.plugins.permissions': PermissionsPlugin
  'cordova.plugins.phonedialer': PhoneDialerPlugin
  CordovaWebsocketPlugin: WebSocketPlugin
  'navigator.accelerometer': AccelerometerPlugin
  'navigator.camera': CameraPlugin
  'navigator.contacts': ContactsPlugin
  'navigator.device.capture': CapturePlugin
  PhoneCallTrap: CallStatePlugin
  'plugins.toast': ToastPlugin
  QRScanner: QrScannerPlugin
  resolveLocalFileSystemURL: ResolveDeviceFile
  shake: ShakePlugin
  sms: SmsPlugin
  SMSReceive: SmsReceivePlugin
  stepper: StepCounterPlugin
}

/** The shell adds its plugins after the page's scripts have run: look them up at each use. */
export function shellPlugin<Name extends keyof ShellPlugins>(name: Name): ShellPlugins[Name] {
  const plugin = findShellPlugin(name)
  if (!plugin) throw new Error(`the shell has no plugin ${name}`)
  return plugin
}

/** For what the app can do without. */
export const findShellPlugin = <Name extends keyof ShellPlugins>(name: Name) =>
  name
    .split('.')
    .reduce<unknown>(
      (place, key) => (place as Record<string, unknown> | undefined)?.[key],
      window,
    ) as ShellPlugins[Name] | undefined

export type PermissionName = 'CALL_PHONE' | 'CAMERA' | 'READ_CONTACTS' | 'RECORD_AUDIO' | 'SEND_SMS'

/** Gives each permission's constant under its name. */
export interface PermissionsPlugin extends Record<PermissionName, string> {
  /** Answers after a refusal, too. */
  requestPermission(
    permission: string,
    answered: Answer<{ hasPermission?: boolean }>,
    failed: Failed,
  ): void
  checkPermission(
    permission: string,
    answered: Answer<{ hasPermission?: boolean }>,
    failed: Failed,
  ): void
}

type Reading = Record<'x' | 'y' | 'z', number>

interface AccelerometerPlugin {
  watchAcceleration(
    read: Answer<Reading>,
    failed: Failed,
    /** Milliseconds from one reading to the next. */
    options: { frequency: number },
  ): string
  clearWatch(watchId: string): void
}

interface MagnetometerPlugin {
  watchReadings(read: Answer<Reading>, failed: Failed): string
  stop(watchId: string): void
}

interface ShakePlugin {
  startWatch(shaken: Answer, sensitivity: number, failed: Failed): void
}

/** Brightness goes from 0 to 1; -1 stands for the system's. */
interface BrightnessPlugin {
  getBrightness(answered: Answer<unknown>, failed: Failed): void
  setBrightness(brightness: number, done: Answer, failed: Failed): void
  setKeepScreenOn(isKeptOn: boolean): void
}

interface CameraPlugin {
  /** Answers with the picture's address. It fails with a number when the user refused the camera. */
  getPicture(taken: Answer<string>, failed: Failed, options: PictureOptions): void
}

export type PictureOptions =
  | { quality: number; cameraDirection: number; destinationType: 1; saveToPhotoAlbum: true }
  | { sourceType: 0; destinationType: 1; mediaType: 0 }

interface CapturePlugin {
  captureVideo(
    recorded: Answer<{ fullPath: string }[]>,
    failed: Failed,
    options: { limit: number },
  ): void
}

interface PhoneDialerPlugin {
  /** Places the call. */
  call(
    phoneNumber: string,
    done: Answer,
    failed: Failed,
    isSpeakerOn: boolean,
    isAppChosen: boolean,
  ): void
  /** Opens the system's dial page. */
  dial(phoneNumber: string, done: Answer, failed: Failed, isAppChosen: boolean): void
}

interface CallStatePlugin {
  /** Knows one listener only. */
  onCall(listener: Answer<{ state: string }>): void
}

interface ToastPlugin {
  showShortTop(text: string): void
  showLongCenter(text: string): void
}

interface ContactsPlugin {
  pickContact(picked: Answer<PickedContact>, failed: Failed): void
}

export interface PickedContact {
  displayName: string | null
  phoneNumbers: { value: string }[] | null
  photos: { value: string }[] | null
}

interface SmsPlugin {
  send(
    phoneNumber: string,
    text: string,
    /** "INTENT" opens the system's composer, nothing sends the text at once. */
    options: { replaceLineBreaks: boolean; android: { intent: '' | 'INTENT' } },
    done: Answer,
    failed: Failed,
  ): void
}

/** What arrives comes as the document event "onSMSArrive". */
interface SmsReceivePlugin {
  startWatch(done: Answer, failed: Failed): void
}

type HttpHeaders = Record<string, string>

type SendHttpRequest = (
  address: string,
  data?: unknown,
  headers?: HttpHeaders,
  done?: Answer<unknown>,
  failed?: Failed,
) => unknown

/** Requests of the phone itself, to which the rules for pages of different origins don't apply. */
export interface HttpPlugin {
  /** Throws at once for headers and, after "utf8", for a body that are no texts. */
  sendRequest(
    address: string,
    options: { method: string; headers: HttpHeaders; data?: string },
    done: Answer<{ status: number; data: string }>,
    failed: Answer<{ status: number; error: string }>,
  ): void

  setHeader(host: string, name: string, value: string): void
  /** For all requests from now on. */
  setDataSerializer(name: string): void
  setRequestTimeout(seconds: number): void
  getCookieString(address: string): string
  setCookie(address: string, cookie: string, options?: object): void
  clearCookies(): void
  removeCookies(address: string, done?: Answer<unknown>): void
  get: SendHttpRequest
  post: SendHttpRequest
  put: SendHttpRequest
  patch: SendHttpRequest
  head: SendHttpRequest
  options: SendHttpRequest
  downloadFile(
    address: string,
    parameters: unknown,
    headers: HttpHeaders,
    filePath: string,
    done?: Answer<unknown>,
    failed?: Failed,
  ): unknown
  uploadFile(
    address: string,
    parameters: unknown,
    headers: HttpHeaders,
    filePath: string,
    fieldName: string,
    done?: Answer<unknown>,
    failed?: Failed,
  ): unknown
  abort(requestId: unknown): unknown
}

type ResolveDeviceFile = (address: string, found: Answer<DeviceFileEntry>, failed: Failed) => void

export interface DeviceFileEntry {
  file(opened: Answer<File>, failed: Failed): void
}

export interface WebSocketPlugin {
  wsConnect(
    options: WebSocketOptions,
    received: Answer<WebSocketNews>,
    done: Answer<{ webSocketId: string; code: number }>,
    failed: Answer<WebSocketNews>,
  ): void
  wsSend(webSocketId: string, message: string): void
  wsClose(webSocketId: string, code?: number, reason?: string): void
}

interface WebSocketOptions {
  url: string
  /** In milliseconds; 0 waits for ever. */
  timeout?: number
}

type WebSocketNews = { webSocketId: string } & (
  | { callbackMethod: 'onMessage'; message: unknown }
  | { callbackMethod: 'onClose' | 'onFail'; code: number; reason: string }
)

export interface StepCounterPlugin {
  isStepCountingAvailable(answered: Answer<boolean>, failed: Failed): void
  requestPermission(answered: Answer<boolean>, failed: Failed): void
  /** The options are the texts of the notification that the phone shows meanwhile. */
  startStepperUpdates(
    offset: unknown,
    counted: Answer<unknown>,
    failed: Failed,
    options: Record<string, string>,
  ): void
  stopStepperUpdates(done?: Answer, failed?: Failed): void
  /** Forgets all steps. */
  destroy(done: Answer, failed: Failed): void
}

type ScannerAnswer<Value> = (error: { code: number } | null, value?: Value) => void

/** Shows the camera behind a page that is transparent. */
interface QrScannerPlugin {
  prepare(answered: ScannerAnswer<unknown>): void
  /** Answers once, with the text of the code. */
  scan(answered: ScannerAnswer<string>): void
  show(): void
  destroy(): void
  getStatus(answered: Answer<{ lightEnabled: boolean }>): void
  enableLight(answered: ScannerAnswer<unknown>): void
  disableLight(answered?: ScannerAnswer<unknown>): void
}

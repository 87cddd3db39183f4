import { DEFAULT_LOCALE, getMessage } from '#base/messages.ts'

/** What the shell's scanner reports, and one error of our own. */
export const ScanErrorCode = {
  UNEXPECTED_ERROR: 0,
  CAMERA_ACCESS_DENIED: 1,
  CAMERA_ACCESS_RESTRICTED: 2,
  BACK_CAMERA_UNAVAILABLE: 3,
  FRONT_CAMERA_UNAVAILABLE: 4,
  CAMERA_UNAVAILABLE: 5,
  SCAN_CANCELED: 6,
  LIGHT_UNAVAILABLE: 7,
  OPEN_SETTINGS_UNAVAILABLE: 8,
  /** The picture holds no code. */
  NOT_FOUND: 9,
} as const

/** By code. */
const NAMES = [
  'UnexpectedError',
  'CameraAccessDenied',
  'CameraAccessRestricted',
  'BackCameraUnavailable',
  'FrontCameraUnavailable',
  'CameraUnavailable',
  'ScanCanceled',
  'LightUnavailable',
  'SettingsUnavailable',
  'NotFound',
]

export const scanErrorText = (code: number): string =>
  getMessage(DEFAULT_LOCALE, `ScanQrCode.Error.${NAMES[code] ?? NAMES[0]}`) ?? ''

import { addressIn, settings } from '#base/settings.ts'

export interface UploadEnvironment {
  /** The open service, which gives the tokens. */
  api: string
  /** The product as the usage reports name it. */
  pid: string
}

let current: UploadEnvironment | undefined

/** All uploaders of the page have the one that was set last, and production before. */
export const getUploadEnvironment = (): UploadEnvironment => (current ??= environmentOf('prod'))

/** A value in `changes` counts also when it is undefined. */
export function setUploadEnvironment(
  selector: string | undefined,
  changes: Partial<UploadEnvironment> | undefined,
): void {
  const isTrial = selector === 'dev' || selector === 'staging' || selector === 'test'
  current = { ...environmentOf(isTrial ? selector : 'prod'), ...changes } as UploadEnvironment
}

const environmentOf = (env: 'dev' | 'staging' | 'test' | 'prod'): UploadEnvironment => ({
  api: addressIn(env, settings.openServiceHost),
  pid: env === 'prod' ? 'sysinfo' : 'sysinfo_dev',
})

import { isMobilePlatform, isNativeShell } from '#base/platform.ts'
import { runtimeLog } from '#player/core/runtimeLog.ts'
import { findShellPlugin, shellPlugin } from '#player/core/shellPlugins.ts'
import { getStore } from '#player/core/store.ts'
import { setCameraDirection } from '#player/core/storeActions.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { noteDeviceFile } from '#player/runtime/deviceFiles.ts'

import { capturePhoto } from './capturePhoto.ts'
import { chooseFile, chooseNewFile } from './chooseFile.ts'

/** Gets the address of the picture or video. */
type ResultHandler = (address: string | undefined) => Promise<unknown>

export const setCameraDirectionOption = (direction: unknown): void =>
  void getStore().dispatch(setCameraDirection(direction === 'FRONT' ? 1 : 0))

/** Ends when the handler has dealt with the photo, or when there is none. */
export async function getCameraTakePhoto(handler: ResultHandler): Promise<void> {
  const address = await (isNativeShell()
    ? takePhotoInShell()
    : isMobilePlatform()
      ? takePhotoInPhoneBrowser()
      : takePhotoAtDesk())
  if (address) await handOver(address, handler)
}

/** Outside the shell the program goes on while the handler runs. */
export async function getCameraTakeVideo(handler: ResultHandler): Promise<void> {
  if (isNativeShell()) {
    const files = await takeVideoInShell()
    if (files) await handOver(files[0]?.fullPath, handler)
    return
  }
  const choosing = chooseNewFile('video/*')
  runtimeLog.log('videoNotSupportTips')
  const address = await choosing
  if (address) void handler(address)
}

export async function getCameraChoosePhoto(handler: ResultHandler): Promise<void> {
  const address = await (isNativeShell() ? choosePhotoInShell() : chooseNewFile('image/*'))
  if (address) await handOver(address, handler)
}

/** The program may have this file of the phone uploaded from now on. */
function handOver(address: string | undefined, handler: ResultHandler): Promise<unknown> {
  if (address) noteDeviceFile(address)
  return handler(address)
}

const takePhotoInShell = () =>
  askShell<string>({
    call: 'getPicture',
    ask: (taken, failed) =>
      shellPlugin('navigator.camera').getPicture(taken, failed, {
        quality: 50,
        cameraDirection: getStore().getState().mediaMap.cameraDirection,
        destinationType: 1,
        saveToPhotoAlbum: true,
      }),
    whenFailed(failure) {
      console.error('getPicture fail:', failure)
      // A text tells that the user went back without a photo.
      if (typeof failure !== 'number') return
      WidgetValidator.log({ type: 'error', messageId: 'cameraTakePhotoFail' })
      findShellPlugin('plugins.toast')?.showShortTop('相机没有权限拍照')
    },
    whenMissing: () => WidgetValidator.log(NO_CAMERA),
  })

const takeVideoInShell = () =>
  askShell<{ fullPath: string }[]>({
    call: 'captureVideo',
    ask: (recorded, failed) =>
      shellPlugin('navigator.device.capture').captureVideo(recorded, failed, { limit: 1 }),
    whenFailed: () => WidgetValidator.log({ type: 'error', messageId: 'cameraTakeVideoFail' }),
    whenMissing: () => WidgetValidator.log(NO_CAMERA),
  })

const choosePhotoInShell = () =>
  askShell<string>({
    call: 'getPicture',
    ask: (chosen, failed) =>
      shellPlugin('navigator.camera').getPicture(chosen, failed, {
        sourceType: 0,
        destinationType: 1,
        mediaType: 0,
      }),
    whenFailed: () => WidgetValidator.log({ type: 'error', messageId: 'cameraPhotoFailChoose' }),
    whenMissing: () => WidgetValidator.log({ messageId: 'cameraPhotoFailChoose' }),
  })

interface ShellQuestion<Result> {
  call: string
  ask: (answered: (result: Result) => void, failed: (failure: unknown) => void) => void
  /** The program goes on without a result. */
  whenFailed: (failure: unknown) => void
  /** The program's statement fails. */
  whenMissing: () => void
}

async function askShell<Result>(question: ShellQuestion<Result>): Promise<Result | undefined> {
  try {
    return await new Promise((resolve) => {
      question.ask(resolve, (failure) => {
        resolve(undefined)
        question.whenFailed(failure)
      })
    })
  } catch (error) {
    const text = `${question.call} error:`
    console.error(text, error)
    question.whenMissing()
    throw new Error(`${text} ${error instanceof Error ? error.message : String(error)}`)
  }
}

/** The page around the player may hold an input that opens the phone's camera. */
async function takePhotoInPhoneBrowser(): Promise<string | null> {
  const input = document.getElementById('mintleaf-camera-input')
  return input instanceof HTMLInputElement ? chooseFile(input) : null
}

async function takePhotoAtDesk(): Promise<string | undefined> {
  const devices = await navigator.mediaDevices.enumerateDevices().catch(() => [])
  const hasCamera = devices.some(({ kind }) => kind === 'videoinput')
  return WidgetValidator.condition(hasCamera, NO_CAMERA) ? capturePhoto() : undefined
}

const NO_CAMERA = { type: 'error', messageId: 'cameraNotSupportError' } as const

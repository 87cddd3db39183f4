import type { RuntimeMessageId } from '#base/messages.ts'
import { getPlayerAspectRatio } from '#base/platform.ts'
import { postDataWatch } from '#player/core/hostMessages.ts'
import { getStore } from '#player/core/store.ts'
import { setNavigator, setSwitchScreenParam, updateScreen } from '#player/core/storeActions.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'

import { checkColour, checkImage } from '../argumentChecks.ts'

/** The target is a position from 1, or an id or title. */
export function navigateToScreen(target: unknown, param?: unknown): void {
  const screens = getStore().getState().screenList
  const fail = (messageId: RuntimeMessageId) => WidgetValidator.log({ type: 'error', messageId })
  if (typeof target === 'number') {
    const screen = screens[target - 1]
    if (!screen) return fail('screenIndexNotExist')
    return handleScreenNavigator(screen.id, param)
  }
  if (typeof target !== 'string') return fail('screenTypeNotNumberAndString')
  const screen = screens.find(({ id, title }) => id === target || title === target)
  if (!screen) return fail('screenTitleNotExist')
  handleScreenNavigator(screen.id, param)
}

export function handleScreenNavigator(screenId: string, param?: unknown): void {
  if (!screenId) return
  const { dispatch } = getStore()
  // Views draw after both: React gathers what one step of a program changes.
  dispatch(setSwitchScreenParam(param === undefined ? '' : param))
  dispatch(setNavigator(screenId))
  postDataWatch(screenId, 'screen', '', '')
}

export const navigateToNextScreen = (screenId: string, param?: unknown): void =>
  navigateFrom(screenId, 1, param)

export const navigateToPrevScreen = (screenId: string, param?: unknown): void =>
  navigateFrom(screenId, -1, param)

export function setScreenBackgroundColor(screenId: string, colour: unknown): void {
  if (!checkColour(screenId, colour)) return
  getStore().dispatch(updateScreen(screenId, 'backgroundColor', colour))
}

export function setScreenBackgroundImageId(screenId: string, image: unknown): void {
  if (!checkImage(screenId, image)) return
  getStore().dispatch(updateScreen(screenId, 'backgroundImage', image))
}

export const getScreenWidth = (screenId: string) => getScreen(screenId)?.size.width

/** As high as the phone's display makes it. */
export function getScreenHeight(screenId: string): number | undefined {
  const width = getScreenWidth(screenId)
  return width === undefined ? undefined : width * getPlayerAspectRatio()
}

export const getScreenBackgroundColor = (screenId: string) => getScreen(screenId)?.backgroundColor
export const getScreenBackgroundImage = (screenId: string) => getScreen(screenId)?.backgroundImage

const pressedScreenIds = new Set<string>()

export const setPressedScreenId = (screenId: string): void => void pressedScreenIds.add(screenId)
export const unsetPressedScreenId = (screenId: string): void =>
  void pressedScreenIds.delete(screenId)
export const clearPressedScreenIds = (): void => pressedScreenIds.clear()
export const checkIfScreenPressed = (screenId: string): boolean => pressedScreenIds.has(screenId)

const getScreen = (screenId: string) =>
  getStore()
    .getState()
    .screenList.find(({ id }) => id === screenId)

function navigateFrom(screenId: string, step: 1 | -1, param: unknown): void {
  const screens = getStore().getState().screenList
  const index = screens.findIndex(({ id }) => id === screenId)
  const target = index < 0 ? undefined : screens[index + step]
  if (target) navigateToScreen(target.id, param)
}

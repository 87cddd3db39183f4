import { useState } from 'react'
import { useSelector } from 'react-redux'

import { getMessage, readStoredLanguage } from '#base/messages.ts'
import { getStore, type EmulatorPhoneInfo, type PlayerState } from '#player/core/store.ts'
import { setEmulatorPhoneInfo } from '#player/core/storeActions.ts'

export type EmulatorPageFlag = {
  [Key in keyof EmulatorPhoneInfo]: EmulatorPhoneInfo[Key] extends boolean ? Key : never
}[keyof EmulatorPhoneInfo]

export const updatePhoneInfo = (fields: Partial<EmulatorPhoneInfo>): void =>
  void getStore().dispatch(setEmulatorPhoneInfo(fields))

export const usePhoneInfo = (): EmulatorPhoneInfo =>
  useSelector((state: PlayerState) => state.emulatorPhoneInfo)

/** Texts of the emulated phone, in the player's language. */
export function useEmulatorText(): (name: string) => string {
  const [language] = useState(readStoredLanguage)
  return (name) => getMessage(language, `emulator.${name}`) ?? name
}

/** State of a page that begins anew when the page opens, or gets new things to show. */
export function usePageState<State>(isShown: boolean, begin: () => State, ...reasons: unknown[]) {
  const [state, setState] = useState(begin)
  const [seen, setSeen] = useState<unknown[]>([])
  const present = isShown ? reasons : []
  if (present.length !== seen.length || present.some((reason, index) => reason !== seen[index])) {
    setSeen(present)
    if (isShown) setState(begin)
  }
  return [state, setState] as const
}

// Actors change their costumes, the styles, and play actions: lists of styles that follow each other.
// Programs name an action by id or name, and a style by id or by its position from 1.
import type { RuntimeMessageId } from '#base/messages.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { checkNumber, checkRange } from '#player/runtime/argumentChecks.ts'
import { AsyncScheduler } from '#player/runtime/scheduler.ts'
import { getWidgetAttributes, updateWidgetAttributes } from '#player/runtime/widgetAccess.ts'

import { getActor } from '../stages/stages.ts'
import {
  ACTOR_MAX_FRAME_INTERVAL,
  ACTOR_MIN_FRAME_INTERVAL,
  type ActorAction,
  type ActorAttributes,
  type ActorStyle,
} from './actorModel.ts'

/** What the editor's blocks hold while no style is chosen. */
const NO_CHOICE = 'DROPDOWN_PLACEHOLDER_OPTION_VALUE'

/** A playing action goes on. */
export const selectActorStyle = (id: string, styleId: unknown): void =>
  updateWidgetAttributes<ActorAttributes>(id, { selectedStyleId: styleId })

export function switchActorStyle(id: string, styleId: unknown): void {
  actorStopAction(id)
  selectActorStyle(id, styleId)
}

export function setActorStyle(id: string, style: unknown, action: unknown): void {
  if (!checkText(id, action)) return
  const isName = action !== '' && !isActionId(action)
  if (isName && !checkActorHasAction(id, action)) {
    return fail(id, 'actorActionNameNotExists', { name: '动作' })
  }
  if (typeof style === 'number') {
    const found = checkActorHasStyle(id, action, style)
    return found ? switchActorStyle(id, found) : fail(id, 'actorStyleIndexNotExists')
  }
  if (!isStyleId(style)) return fail(id, 'actorStyleIndexNotExists', { name: '造型' })
  // The style of another action stands for the one at the same position in this action.
  const index = isName ? findStyleActionIndex(id, style) : -1
  const chosen = index < 0 ? style : getActorStyleByIndex(id, action, index)
  if (chosen) switchActorStyle(id, chosen)
  else fail(id, 'actorStyleIndexNotExists')
}

/** The step is 1 for the next style, -1 for the one before, or "random". */
export function changeActorStyle(id: string, step: number | 'random'): void {
  const selected = attributesOf(id)?.selectedStyleId
  if (!getActor(id) || !selected) return
  const styles = actionWith(id, selected)?.styleList
  if (!styles) return
  const count = styles.length
  const index =
    step === 'random'
      ? Math.floor(Math.random() * count)
      : (indexOfStyle(styles, selected) + step + count) % count
  switchActorStyle(id, styles[index]?.id)
}

export function actorPlayAction(
  id: string,
  action: unknown,
  interval: unknown,
  count: unknown,
): void {
  void actorPlayActionAndWait(id, action, interval, count)
}

/** Each round shows every style once, in the list's order and from the one that is worn. */
export async function actorPlayActionAndWait(
  id: string,
  action: unknown,
  interval: unknown,
  count: unknown,
): Promise<void> {
  if (!checkText(id, action)) return
  if (!isActionId(action) && !checkActorHasAction(id, action)) {
    return fail(id, 'actorActionNameNotExists')
  }
  if (!checkNumber(id, interval, '间隔时间') || !checkNumber(id, count, '重复次数')) return
  checkRange(id, interval, { min: ACTOR_MIN_FRAME_INTERVAL, max: ACTOR_MAX_FRAME_INTERVAL })
  actorStopAction(id)
  const styles = findAction(id, action)?.styleList ?? []
  if (styles.length && interval && count) await play(id, styles, interval, count)
}

export const actorStopAction = (id: string): void => void playing.delete(id)

/** The position of the style that the stage shows. */
export function getActorStyleIndex(id: string): number | undefined {
  const shown = getActor(id)?.get_current_style()?.style_id
  const action = shown && actionWith(id, shown)
  return action ? indexOfStyle(action.styleList, shown) + 1 : undefined
}

export function checkActorHasAction(id: string, name: unknown): boolean | undefined {
  const attributes = getActor(id) && attributesOf(id)
  return attributes && actionsOf(attributes).some((action) => action.name === name)
}

export function getActorAction(id: string, action: unknown): ActorAction | null | undefined {
  return getActor(id) && attributesOf(id) ? findAction(id, action) : null
}

/** The index counts from 0. */
export function getActorStyleByIndex(
  id: string,
  action: unknown,
  index: number,
): string | null | undefined {
  const found = getActorAction(id, action)
  return found ? found.styleList[index]?.id : null
}

/** From 0, in the first action that has the style; -1 when none has it. */
export function findStyleActionIndex(id: string, styleId: unknown): number {
  const action = getActor(id) && actionWith(id, styleId)
  return action ? indexOfStyle(action.styleList, styleId) : -1
}

/** The style's id, when the action has the style. */
export function checkActorHasStyle(id: string, action: unknown, style: unknown): string | false {
  const styles = getActorAction(id, action)?.styleList ?? []
  const found =
    typeof style === 'number' ? styles[style - 1] : styles.find((one) => one.id === style)
  return found?.id ?? false
}

interface EditorBlock {
  get_shadow_field: (input: string, field: string) => unknown
}

/** The field in which the editor's block holds its action. */
export const getActorActionInputField = (block?: EditorBlock): unknown =>
  block?.get_shadow_field('ACTOR_ACTION_WRAPPER', 'ACTOR_ACTION_ID') || false

export const getActorStyleInputField = (block?: EditorBlock): unknown =>
  block?.get_shadow_field('ACTOR_STYLE_WRAPPER', 'ACTOR_STYLE_ID') || false

type Timer = ReturnType<typeof setInterval>

/** The timer behind each actor's action. An action whose timer is not here any more ends. */
const playing = new Map<string, Timer>()

function play(id: string, styles: ActorStyle[], interval: number, count: number): Promise<void> {
  let position = Math.max(indexOfStyle(styles, attributesOf(id)?.selectedStyleId), 0)
  let shown = 1
  let rounds = 0
  selectActorStyle(id, styles[position]?.id)
  return new Promise((resolve) => {
    const next = () => {
      if (shown >= styles.length) {
        shown = 0
        rounds++
      }
      if (rounds >= count || playing.get(id) !== timer) {
        clearInterval(timer)
        return resolve()
      }
      position = (position + 1) % styles.length
      shown++
      selectActorStyle(id, styles[position]?.id)
    }
    const timer = setInterval(next, Math.min(interval, AsyncScheduler.MAX_TIMEOUT))
    playing.set(id, timer)
  })
}

const attributesOf = (id: string): ActorAttributes | undefined => getWidgetAttributes(id)

const actionsOf = ({ actionList }: ActorAttributes): ActorAction[] => actionList ?? []

const isActionId = (action: string): boolean => action.includes('ACTOR')

const isStyleId = (style: unknown): style is string =>
  typeof style === 'string' && style.includes('STYLE') && style !== NO_CHOICE

function findAction(id: string, action: unknown): ActorAction | undefined {
  if (typeof action !== 'string') return undefined
  const key = isActionId(action) ? 'id' : 'name'
  return actionsOf(attributesOf(id) ?? {}).find((one) => one[key] === action)
}

const actionWith = (id: string, styleId: unknown): ActorAction | undefined =>
  actionsOf(attributesOf(id) ?? {}).find(({ styleList }) => indexOfStyle(styleList, styleId) >= 0)

const indexOfStyle = (styles: ActorStyle[], styleId: unknown): number =>
  styles.findIndex(({ id }) => id === styleId)

const checkText = (id: string, action: unknown): action is string =>
  WidgetValidator.condition(typeof action === 'string', {
    type: 'error',
    messageId: 'mustToBeString',
    values: { name: '动作' },
    widgetId: id,
  })

const fail = (id: string, messageId: RuntimeMessageId, values?: { name: string }): void =>
  WidgetValidator.log({ type: 'error', messageId, values, widgetId: id })

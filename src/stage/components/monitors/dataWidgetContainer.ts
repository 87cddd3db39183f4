/*
 * Holds the monitors of variables, lists and the timer in one layer, and finds, makes and removes
 * them by id. There is no separate register: #widgets reads the children of the widget layer and
 * asks ownerOf for the monitor behind each node, so lookups follow whatever is on display. The
 * timer has a layer of its own, which keeps it out of everything that works on all widgets.
 */
import { Container } from 'pixi.js'

import { clamp_range } from '#stage/geometry.ts'
import { ownerOf } from '#stage/nodeOwners.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageData } from '#stage/stageData.ts'
import type { StageEvents } from '#stage/stageEvents.ts'
import { StageError } from '#stage/stageResult.ts'
import { DataWidgetType } from '#stage/stageTypes.ts'

import { ListMonitor, type ListMonitorOptions } from './listMonitor.ts'
import { TimerMonitor } from './timerMonitor.ts'
import { VariableMonitor, type VariableMonitorOptions } from './variableMonitor.ts'

type DataWidget = VariableMonitor | ListMonitor

/** The layer of a stage's monitors. */
export class DataWidgetContainer {
  readonly app: StageApp
  readonly events: StageEvents
  readonly data: StageData
  readonly container = new Container()
  /** Those of variables and lists, the newest on top. */
  readonly data_widget_container = new Container()
  readonly timer_container = new Container()
  timer: TimerMonitor | undefined

  constructor(app: StageApp, events: StageEvents, data: StageData) {
    this.app = app
    this.events = events
    this.data = data
    this.container.addChild(this.data_widget_container, this.timer_container)
  }

  readonly set_parent = (parent: Container): void => {
    parent.addChild(this.container)
  }

  /** One that is there already keeps its options. */
  load_variable(id: string, options: VariableMonitorOptions): VariableMonitor {
    const { data_widget_container, app, events, data } = this
    // The monitor gets the widget layer as its parent, and lookups by id depend on its node being
    // there.
    return (
      this.get_variable(id) ??
      new VariableMonitor(id, data_widget_container, app, events, data, options)
    )
  }

  get_variable(id: string): VariableMonitor | undefined {
    // Filtered by kind first, so a list with the same id is never returned. The name is_variable
    // means the function at the end of the module here, not the method of this class.
    return this.#widgets()
      .filter(is_variable)
      .find((widget) => widget.id === id)
  }

  destroy_variable(id: string): StageError | undefined {
    const variable = this.get_variable(id)
    if (!variable) return new StageError(`Cannot find variable ${id}.`)
    variable.destroy()
    return undefined
  }

  /** One that is there already keeps its options. */
  load_list(id: string, options: ListMonitorOptions): ListMonitor {
    const known = this.get_list(id)
    if (known) {
      // Not returned: making it tells the console.
      new StageError(`List ${id} already exists.`)
      return known
    }
    const { data_widget_container, app, events, data } = this
    return new ListMonitor(id, data_widget_container, app, events, data, options)
  }

  get_list(id: string): ListMonitor | undefined {
    return this.#widgets()
      .filter(is_list)
      .find((widget) => widget.id === id)
  }

  destroy_list(id: string): StageError | undefined {
    const list = this.get_list(id)
    if (!list) return new StageError(`Cannot find list ${id}.`)
    list.destroy()
    return undefined
  }

  get_timer(): TimerMonitor {
    // Made on the first request and kept. After remove_timer() the next request makes a new one.
    this.timer ??= new TimerMonitor(this.timer_container, this.app, this.events)
    return this.timer
  }

  remove_timer(): void {
    this.timer?.destroy()
    this.timer = undefined
  }

  is_variable(value: unknown): value is VariableMonitor {
    return is_variable(value)
  }

  is_list(value: unknown): value is ListMonitor {
    return is_list(value)
  }

  /**
   * Needs the kind as well as the id, because a variable and a list may share an id.
   */
  get_data_widget_child(id: string, kind: DataWidget['type']): DataWidget | undefined {
    return this.#widgets().find((widget) => widget.id === id && widget.type === kind)
  }

  get_latest_data_widget(): DataWidget | undefined {
    const widgets = this.#widgets()
    // The last child is the topmost one. With no widgets the index is -1, which gives undefined.
    return widgets[widgets.length - 1]
  }

  /** The timer stays as it is. */
  set_all_widgets_draggable(draggable: boolean): void {
    for (const widget of this.#widgets()) widget.set_draggable(draggable)
  }

  /** The timer stays. */
  destroy_all_widgets(): void {
    // #widgets returns a new array, so the loop skips none when a monitor takes its node out of
    // the layer.
    for (const widget of this.#widgets()) widget.destroy()
  }

  set_visible(visible: boolean): void {
    this.container.visible = visible
  }

  /** Above the scenes at least. */
  set_z_index(index: number): void {
    const { parent } = this.container
    // With four children in the parent the index is held between 1 and 3: 0 becomes 1 and 9
    // becomes 3. Before set_parent there is no parent, and the call does nothing.
    parent?.setChildIndex(this.container, clamp_range(1, parent.children.length - 1, index))
  }

  destroy(): void {
    // The monitors end through their own destroy() before the container goes, since destroying the
    // container only reaches display nodes.
    this.destroy_all_widgets()
    this.remove_timer()
    this.container.destroy({ children: true })
  }

  /** From the bottom up. */
  #widgets(): DataWidget[] {
    return this.data_widget_container.children.map(ownerOf).filter(is_data_widget)
  }
}

/**
 * Accepts anything, including the null or undefined of a node without an owner, and reads the type
 * without throwing.
 */
const typeOf = (value: unknown) => (value as { type?: unknown } | null | undefined)?.type

const is_variable = (value: unknown): value is VariableMonitor =>
  typeOf(value) === DataWidgetType.VARIABLE

const is_list = (value: unknown): value is ListMonitor => typeOf(value) === DataWidgetType.LIST

const is_data_widget = (value: unknown): value is DataWidget => is_variable(value) || is_list(value)

/*
 * Makes, stacks and destroys the optional parts of a stage, using makers that the host supplies.
 * One record holds the parts that exist; making, layering, the getters and destruction all work on
 * it. Most parts are layers directly on the stage, but the camera and the videos share a container
 * that moves into whichever scene becomes current. That container is made on first need and goes
 * only once it is empty.
 */
import { Container } from 'pixi.js'

import type { PlayableManager } from '#stage/playables/playableManager.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageData } from '#stage/stageData.ts'
import type { StageEvents } from '#stage/stageEvents.ts'
import { ComponentZIndex, SCENE_CHILDREN_CONTAINER_INDEX } from '#stage/stageTypes.ts'

import type { ActorDialogManager } from './actorDialogManager.ts'
import type { BorderBox } from './borderBox.ts'
import type { CooperationBoxContainer, CooperationTheme } from './cooperationBoxes.ts'
import type { SelectionDialog } from './dialogs/selectionDialog.ts'
import type { StageDialog, StageDialogOptions } from './dialogs/stageDialog.ts'
import type { TranslateDialog, TranslateDialogOptions } from './dialogs/translateDialog.ts'
import type { VoiceDialog, VoiceDialogOptions } from './dialogs/voiceDialog.ts'
import type { EditorOptions, StageEditor } from './editor/stageEditor.ts'
import type { LoadingBanner } from './loadingBanner.ts'
import type { DataWidgetContainer } from './monitors/dataWidgetContainer.ts'
import { ResourceLoaderQueue } from './resourceLoaderQueue.ts'
import type { StageCamera } from './stageCamera.ts'
import type { StageGrid } from './stageGrid.ts'

/** All that a stage can have. */
interface ComponentTypes {
  editor: StageEditor
  grid: StageGrid
  draggable_container: DataWidgetContainer
  voice_dialog: VoiceDialog
  stage_dialog: StageDialog
  selection_dialog: SelectionDialog
  translate_dialog: TranslateDialog
  playable_manager: PlayableManager
  camera: StageCamera
  actor_dialog_manager: ActorDialogManager
  vosk_loader: LoadingBanner
  border_box: BorderBox
  cooperation_box_container: CooperationBoxContainer
}

/** Options of the components that take more than `true`. */
interface ComponentSettings {
  editor: EditorOptions
  playable_manager: SceneChildOptions
  camera: SceneChildOptions
  stage_dialog: StageDialogOptions
  translate_dialog: TranslateDialogOptions
  voice_dialog: VoiceDialogOptions
  /** The address of the banner's sprite sheet. */
  vosk_loader: { url: string }
  cooperation_box_container: CooperationTheme
}

interface SceneChildOptions {
  /** Where it shows before the stage shows another scene. */
  parent_scene_id?: string
}

type ComponentName = keyof ComponentTypes
/**
 * For example `grid` takes just `true`, while `editor` takes its EditorOptions.
 */
type Setting<Name> = Name extends keyof ComponentSettings ? ComponentSettings[Name] : true

type ComponentOptions = { [Name in ComponentName]?: Setting<Name> }

/** Each host brings makers for what it needs, so that no other component gets loaded. */
export type ComponentMakers = {
  [Name in ComponentName]?: (components: Components, options: Setting<Name>) => ComponentTypes[Name]
}

/**
 * Fixes the order of making and of destroying, whatever the order of the keys in the options. A
 * name left out here would never be made or destroyed, and the type of the list would not reveal
 * it.
 */
const MAKING_ORDER: ComponentName[] = [
  'editor',
  'grid',
  'draggable_container',
  'voice_dialog',
  'stage_dialog',
  'selection_dialog',
  'translate_dialog',
  'playable_manager',
  'camera',
  'actor_dialog_manager',
  'vosk_loader',
  'border_box',
  'cooperation_box_container',
]

/** Above the scenes, from the bottom up: numbers come in their order, however they are written. */
const LAYERS = {
  [ComponentZIndex.COOPERATION_CONTAINER]: 'cooperation_box_container',
  [ComponentZIndex.BORDER_BOX]: 'border_box',
  [ComponentZIndex.EDITOR]: 'editor',
  [ComponentZIndex.GRID]: 'grid',
  [ComponentZIndex.DRAGGABLE_CONTAINER]: 'draggable_container',
  [ComponentZIndex.VOICE_DIALOG]: 'voice_dialog',
  [ComponentZIndex.STAGE_DIALOG]: 'stage_dialog',
  [ComponentZIndex.SELECTION_DIALOG]: 'selection_dialog',
  [ComponentZIndex.TRANSLATE_DIALOG]: 'translate_dialog',
} as const

/** What a stage shows beside its scenes, made when a host asks for it. */
export class Components {
  readonly app: StageApp
  readonly data: StageData
  readonly events: StageEvents
  readonly loader = new ResourceLoaderQueue()
  readonly #makers: ComponentMakers
  /**
   * A missing key means the component does not exist; its getter then returns undefined.
   */
  readonly #present: Partial<ComponentTypes> = {}
  /** Carries the camera's picture and the videos inside the current scene. */
  #sceneChildren: Container | undefined
  /**
   * Set while a scene is being watched. Calling it takes the listener off and clears this field.
   */
  #unwatchScene: (() => void) | undefined

  constructor(app: StageApp, data: StageData, events: StageEvents, makers: ComponentMakers) {
    this.app = app
    this.data = data
    this.events = events
    this.#makers = makers
  }

  /** Makes what is missing of that, and puts all layers on top again. The stage has started. */
  init(options: ComponentOptions): void {
    for (const name of MAKING_ORDER) {
      // A component that exists is kept, and new options for it are ignored. To change them,
      // destroy it first and call init again.
      if (options[name] && !this.#present[name]) this.#make(name, options)
    }
    const { stage } = this.app.get_app()
    // The layer numbers are integer keys, which JavaScript lists in ascending order. Adding a
    // child again moves it to the end in Pixi, so even layers from an earlier init get restacked,
    // each above the one before.
    for (const name of Object.values(LAYERS)) this.#present[name]?.set_parent(stage)
    const { camera, playable_manager } = this.#present
    // Without camera or videos, no shared container and no scene listener are made.
    if (!camera && !playable_manager) return
    const container = this.get_scene_children_container()
    camera?.set_parent(container)
    playable_manager?.set_video_container_parent(container)
  }

  /** Destroys the components whose names have any true value. */
  destroy(options: Partial<Record<ComponentName, unknown>>): void {
    for (const name of MAKING_ORDER) {
      if (!options[name]) continue
      this.#present[name]?.destroy()
      // Deleting the key lets a later init make the component anew.
      delete this.#present[name]
    }
  }

  destroy_all(): void {
    // The record itself serves as the list of names. Entries may vanish from it meanwhile, because
    // the loop walks the fixed order and not the record.
    this.destroy(this.#present)
    // Comes last, since the container refuses to go while camera or videos still have something in
    // it.
    this.destroy_scene_children_container()
  }

  get_editor = () => this.#present.editor
  get_grid = () => this.#present.grid
  get_draggable_container = () => this.#present.draggable_container
  get_voice_dialog = () => this.#present.voice_dialog
  get_stage_dialog = () => this.#present.stage_dialog
  get_selection_dialog = () => this.#present.selection_dialog
  get_translate_dialog = () => this.#present.translate_dialog
  get_playable_manager = () => this.#present.playable_manager
  get_camera = () => this.#present.camera
  get_actor_dialog_manager = () => this.#present.actor_dialog_manager
  get_vosk_loader = () => this.#present.vosk_loader
  get_border_box = () => this.#present.border_box
  get_cooperation_container = () => this.#present.cooperation_box_container

  get_scene_children_container(): Container {
    if (!this.#sceneChildren) {
      this.#sceneChildren = new Container()
      // The listener lives exactly as long as the container: added here, and removed where the
      // container is destroyed.
      this.events.add_listener('scene:current_scene_changed', this.on_parent_scene_change)
    }
    return this.#sceneChildren
  }

  /** Follows into that scene; those of other stages don't count. */
  readonly on_parent_scene_change = (scene_id: string): void => {
    const scene = this.data.get_internal_scene(scene_id)
    if (!scene) return
    // Stops watching the former scene first. Otherwise its later destruction would pull the
    // container out of the new scene.
    this.#unwatchScene?.()
    const container = this.get_scene_children_container()
    const leave = () => {
      this.#unwatchScene?.()
      // Taken out rather than destroyed, so the same container and its contents can enter the next
      // scene.
      container.removeFromParent()
    }
    scene.add_listener('destroy', leave)
    this.#unwatchScene = () => {
      scene.remove_listener('destroy', leave)
      this.#unwatchScene = undefined
    }
    scene.container.addChildAt(container, SCENE_CHILDREN_CONTAINER_INDEX)
  }

  /** For camera and videos: call it when they have taken their pictures out. */
  readonly destroy_scene_children_container = (): void => {
    // Camera and videos share the container, so the first to leave must not destroy it for the
    // other. If the camera goes while one video remains, there is still a child and nothing
    // happens.
    if (!this.#sceneChildren || this.#sceneChildren.children.length) return
    this.#unwatchScene?.()
    this.#sceneChildren.destroy()
    this.#sceneChildren = undefined
    this.events.remove_listener('scene:current_scene_changed', this.on_parent_scene_change)
  }

  /**
   * The component is recorded only after its maker returns, so during its construction its own
   * getter still gives undefined.
   */
  #make<Name extends ComponentName>(name: Name, options: ComponentOptions): void {
    const make = this.#makers[name]
    if (!make) throw new Error(`this stage has no maker for the component ${name}`)
    this.#present[name] = make(this, options[name] as Setting<Name>)
    if (name !== 'playable_manager' && name !== 'camera') return
    const { parent_scene_id } = options[name] as SceneChildOptions
    // Without a starting scene the container stays outside the scenes until the next change of
    // scene.
    if (parent_scene_id) this.on_parent_scene_change(parent_scene_id)
  }
}

import { Spritesheet, type SpritesheetData, type Texture } from 'pixi.js'

import type { Actor } from './actor/actor.ts'
import type { Point } from './geometry.ts'
import { is_scene, ownerOf } from './nodeOwners.ts'
import type { StageApp } from './stageApp.ts'
import type { StageScene } from './stageScene.ts'
import { allTextureIds, findTexture, keepTexture } from './textures/textureCache.ts'
import {
  convexGroupsOf,
  forgetShape,
  innerPointsOf,
  outlineOf,
  texelsOf,
} from './textures/textureShape.ts'

interface SpriteSheetRecord {
  origin_texture_id: string
  texture_ids: string[]
}

/** Finds the scenes and actors of one stage, and what is known about textures. */
export class StageData {
  readonly app: StageApp
  readonly #scenes = new Map<string, StageScene>()
  readonly #actors = new Map<string, Actor>()
  readonly #spriteSheets = new Map<string, SpriteSheetRecord>()

  constructor(app: StageApp) {
    this.app = app
  }

  get_texture(id: string): Texture | undefined {
    return findTexture(id)
  }

  /** One value a pixel, rows from the top, alpha in the top 8 bits. */
  get_texture_points_color_data(id: string): Uint32Array | undefined {
    const texture = findTexture(id)
    return texture && texelsOf(texture)?.pixels
  }

  /** The inner points followed by those of the outline. */
  get_texture_points_position(id: string): Point[] | undefined {
    const texture = findTexture(id)
    return texture && [...innerPointsOf(texture), ...outlineOf(texture)]
  }

  get_texture_internal_points(id: string): Point[] | undefined {
    const texture = findTexture(id)
    return texture && innerPointsOf(texture)
  }

  get_texture_bounds_points(id: string): Point[] | undefined {
    const texture = findTexture(id)
    return texture && outlineOf(texture)
  }

  get_texture_convex_groups(id: string): Point[][] | undefined {
    const texture = findTexture(id)
    return texture && convexGroupsOf(texture)
  }

  get_internal_scene(id: string): StageScene | undefined {
    const known = this.#scenes.get(id)
    if (known) return known
    const scene = this.get_scenes().find((candidate) => candidate.id === id)
    if (scene) this.#scenes.set(id, scene)
    return scene
  }

  /** With a list of scene ids only actors of these scenes count. */
  get_internal_actor(id: string, scene_ids?: readonly string[]): Actor | undefined {
    const known = this.#actors.get(id)
    if (known) return !scene_ids || scene_ids.includes(known.parent_scene.id) ? known : undefined
    for (const scene of this.get_scenes()) {
      if (scene_ids && !scene_ids.includes(scene.id)) continue
      const actor = scene.get_actors().find((candidate) => candidate.id === id)
      if (!actor) continue
      this.#actors.set(id, actor)
      return actor
    }
    return undefined
  }

  get_target(id: string): StageScene | Actor | undefined {
    return this.get_internal_scene(id) ?? this.get_internal_actor(id)
  }

  /** From the bottom up. */
  get_scenes(): StageScene[] {
    return this.app.get_scene_container().children.map(ownerOf).filter(is_scene)
  }

  clear_scene_cache(id: string): void {
    this.#scenes.delete(id)
  }

  clear_actor_cache(id: string): void {
    this.#actors.delete(id)
  }

  clear_texture_points_cache(id: string): void {
    const texture = findTexture(id)
    if (texture) forgetShape(texture)
  }

  clear_all_scenes_cache(): void {
    this.#scenes.clear()
  }

  clear_all_actors_cache(): void {
    this.#actors.clear()
  }

  clear_all_textures_points_cache(): void {
    for (const id of allTextureIds()) this.clear_texture_points_cache(id)
  }

  get_sprite_sheet_data(url: string): SpriteSheetRecord | undefined {
    return this.#spriteSheets.get(url)
  }

  /** Makes one texture for each frame, under the frame's name. */
  async parse_and_cache_sprite_sheet_data(
    url: string,
    texture_id: string,
    sheet_data: SpritesheetData,
  ): Promise<SpriteSheetRecord | undefined> {
    const known = this.#spriteSheets.get(url)
    if (known) return known
    const texture = findTexture(texture_id)
    // What a server sends may be anything.
    if (!texture || !sheet_data.frames) return undefined
    const frames = await new Spritesheet(texture, sheet_data).parse()
    const texture_ids = Object.keys(frames)
    if (!texture_ids.length) return undefined
    for (const [id, frame] of Object.entries(frames)) keepTexture(id, frame)
    const record = { origin_texture_id: texture_id, texture_ids }
    this.#spriteSheets.set(url, record)
    return record
  }

  clear_sprite_sheet_cache(url: string): void {
    this.#spriteSheets.delete(url)
  }

  clear_all_sprite_sheet_cache(): void {
    this.#spriteSheets.clear()
  }

  is_texture_in_sprite_sheet(id: string): boolean {
    return [...this.#spriteSheets.values()].some((sheet) => sheet.texture_ids.includes(id))
  }
}

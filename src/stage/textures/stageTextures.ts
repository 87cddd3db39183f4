/*
 * Loads, looks up and destroys textures and sprite sheets for a stage. The textures live in the
 * cache shared by the page, while the stage's data keeps the records of sheets and the cached
 * points, so methods that remove something often have to update both. Expected failures come back
 * as StageError values or error results instead of being thrown, though load_texture still rejects
 * when its picture can't be loaded.
 */
import type { StageData } from '../stageData.ts'
import { StageError, StageResult } from '../stageResult.ts'
import { loadSpriteSheetFile, type SpriteSheetFile } from './spriteSheetFile.ts'
import {
  addressOfPicture,
  allTextureIds,
  destroyTexture,
  findTexture,
  forgetTexture,
  loadTexture,
  type PictureSource,
} from './textureCache.ts'

/** Loads and destroys textures. Their ids count for all stages of the page. */
export class StageTextures {
  readonly data: StageData
  readonly #loadingUrls = new Set<string>()

  constructor(data: StageData) {
    this.data = data
  }

  /** Rejects when the picture can't be loaded; an error record means that the id can be used. */
  async load_texture(id: string, source: PictureSource): Promise<StageError | undefined> {
    const outcome = await loadTexture(id, source)
    if (outcome === 'loaded') return undefined
    return new StageError(
      outcome === 'taken'
        ? `Texture ${id} already exists. Please use new texture id`
        : `Texture ${id} is already available in the renderer`,
    )
  }

  get_texture_img_url(id: string): StageResult<string> {
    const texture = findTexture(id)
    if (!texture) return StageResult.error(`Cannot find texture ${id}`)
    const address = addressOfPicture(texture)
    return address === undefined
      ? StageResult.error('Cannot get url because source is not ImageElement')
      : StageResult.success(address)
  }

  destroy_texture(id: string): StageError | undefined {
    if (!findTexture(id)) return new StageError(`Cannot find texture ${id}`)
    // The textures of a sheet go together, through destroy_sprite_sheet.
    if (this.data.is_texture_in_sprite_sheet(id)) {
      return new StageError(`Texture ${id} is part of sprite sheet. Cannot destroy it alone`)
    }
    destroyTexture(id)
    return undefined
  }

  /**
   * Drops the points cached for this id and also has the texture cache forget it, whereas
   * clear_all_textures_cache touches only the points.
   */
  clear_texture_cache(id: string): StageError | undefined {
    if (!findTexture(id)) return new StageError(`Cannot find texture ${id}`)
    this.data.clear_texture_points_cache(id)
    forgetTexture(id)
    return undefined
  }

  clear_all_textures_cache(): void {
    this.data.clear_all_textures_points_cache()
  }

  /** Also destroys the textures of other stages. */
  destroy_all_textures(): void {
    for (const id of allTextureIds()) destroyTexture(id)
    // Records left behind would make load_sprite_sheet answer with the ids of destroyed textures
    // instead of loading again.
    this.data.clear_all_sprite_sheet_cache()
  }

  async load_sprite_sheet(url: string): Promise<string[] | StageError> {
    const known = this.data.get_sprite_sheet_data(url)
    if (known) {
      // The error isn't returned: making it writes to the console.
      new StageError('Sprite sheet already exists.')
      return known.texture_ids
    }
    // Nothing is awaited between this test and the entry below, so two calls for the same url
    // can't both start loading.
    if (this.#loadingUrls.has(url)) return new StageError('Sprite sheet is being loaded.')
    this.#loadingUrls.add(url)
    try {
      // The await matters: without it the finally block would release the url as soon as loading
      // began. The block also runs after a failure, so the sheet can be tried again.
      return await this.#loadSheet(url)
    } finally {
      this.#loadingUrls.delete(url)
    }
  }

  destroy_sprite_sheet(url: string): StageError | undefined {
    const sheet = this.data.get_sprite_sheet_data(url)
    if (!sheet) return new StageError(`Cannot find sprite sheet ${url}`)
    // Calls the cache directly, since destroy_texture refuses the parts of a sheet. The picture
    // they were cut from has an id of its own and goes separately, and removing the record lets
    // the url be loaded anew.
    for (const id of sheet.texture_ids) destroyTexture(id)
    destroyTexture(sheet.origin_texture_id)
    this.data.clear_sprite_sheet_cache(url)
    return undefined
  }

  get_sprite_sheet_texture_ids(url: string): string[] | undefined {
    return this.data.get_sprite_sheet_data(url)?.texture_ids
  }

  async #loadSheet(url: string): Promise<string[] | StageError> {
    let file: SpriteSheetFile
    try {
      file = await loadSpriteSheetFile(url)
    } catch (failure) {
      // Both a failed request for the data and a failed picture arrive here as an Error, whose
      // message is handed on. Parsing lies outside this block: if it rejects, so does
      // load_sprite_sheet, and if it yields no record, the caller gets the error below.
      return new StageError((failure as Error).message)
    }
    const { texture_id, sheet } = file
    const record = await this.data.parse_and_cache_sprite_sheet_data(url, texture_id, sheet)
    return record?.texture_ids ?? new StageError('Cannot parse sprite sheet textures.')
  }
}

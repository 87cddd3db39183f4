import { Spritesheet } from 'pixi.js'

import { loadSpriteSheetFile } from '#stage/textures/spriteSheetFile.ts'
import { findTexture } from '#stage/textures/textureCache.ts'

interface LoaderTask {
  /** Of a sprite sheet. */
  url: string
  on_success?: (resource: Spritesheet) => void
  on_error?: (error: unknown) => void
}

/** Loaded once for all stages of the page. */
const resources = new Map<string, Spritesheet>()

/** Fetches the sprite sheets of a stage's components, one after the other. */
export class ResourceLoaderQueue {
  readonly #tasks: LoaderTask[] = []
  is_loading = false

  /** A sheet that is there already is handed over before this returns. */
  add(task: LoaderTask): void {
    this.#tasks.push(task)
    if (!this.is_loading) void this.#execute()
  }

  get_resources(): ReadonlyMap<string, Spritesheet> {
    return resources
  }

  async #execute(): Promise<void> {
    this.is_loading = true
    for (let task = this.#tasks.shift(); task; task = this.#tasks.shift()) {
      const { url, on_success, on_error } = task
      try {
        const resource = resources.get(url) ?? (await load(url))
        attempt(() => on_success?.(resource))
      } catch (error) {
        attempt(() => on_error?.(error))
      }
    }
    this.is_loading = false
  }
}

async function load(url: string): Promise<Spritesheet> {
  const { sheet, texture_id } = await loadSpriteSheetFile(url)
  const texture = findTexture(texture_id)
  if (!texture) throw new Error('No available resource.')
  const resource = new Spritesheet(texture, sheet)
  await resource.parse()
  resources.set(url, resource)
  return resource
}

/** One component's trouble with its pictures must not keep the others from theirs. */
function attempt(callback: () => void): void {
  try {
    callback()
  } catch (error) {
    console.error('A component failed to take its pictures', error)
  }
}

import type { SpritesheetData } from 'pixi.js'

import { describeRequestFailure, httpClient } from '#base/httpClient.ts'

import { loadTexture } from './textureCache.ts'

export interface SpriteSheetFile {
  sheet: SpritesheetData
  /** The texture of the whole picture. */
  texture_id: string
}

/** Loads the sheet's data and the picture that it names. */
export async function loadSpriteSheetFile(url: string): Promise<SpriteSheetFile> {
  const sheet = await fetchSheet(url)
  const texture_id = `SPRITE_SHEET_${url}`
  try {
    await loadTexture(texture_id, resolveAddress(sheet.meta.image, url))
  } catch {
    throw new Error('Cannot load the image of sprite sheet')
  }
  return { sheet, texture_id }
}

async function fetchSheet(url: string): Promise<SpritesheetData> {
  try {
    // Other servers refuse to share pictures with a page that sends cookies.
    const response = await httpClient.get<SpritesheetData>(url, { withCredentials: false })
    return response.data
  } catch (failure) {
    throw new Error(describeRequestFailure(failure))
  }
}

const resolveAddress = (address: string | undefined, base: string) =>
  new URL(String(address), new URL(base, document.baseURI)).href

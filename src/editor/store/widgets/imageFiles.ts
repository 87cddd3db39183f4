// The pictures of the open work. They lie outside the store: whoever changes them asks for the redraw.
import { createObjectUrl, getFileExtension } from '#base/files.ts'
import { isResourceUrl } from '#base/urls.ts'
import {
  editorImageFileList,
  editorWidgetMap,
  getWidgetsByType,
  replaceWidgetAttribute,
} from '#work/editorWidgetMap.ts'
import type { IconFileRecord, ImageFileRecord, Size, WidgetRecord } from '#work/records.ts'
import { getUniqueFileName } from '#work/uniqueNames.ts'
import type { WidgetPropertyDescriptor } from '#work/widgetTypeDescriptor.ts'
import { getWidgetTypeEntry, isExtensionType } from '#work/widgetTypeRegistry.ts'
import { SCREEN_HEIGHT, SCREEN_WIDTH, WidgetType } from '#work/widgetTypes.ts'

import { editorStore } from '../editorStore.ts'
import { selectIconFileList } from '../selectors.ts'
import { readSavedFile } from './savedResources.ts'

export const getImageFileList = (): ImageFileRecord[] => editorImageFileList

/** Copies by id. Pictures that aren't uploaded have their local address alone. */
export const getImageFileMap = (prefersLocal = false): Record<string, ImageFileRecord> =>
  Object.fromEntries(
    editorImageFileList.map((image) => [
      image.id,
      { ...image, cdnUrl: (prefersLocal && image.source) || image.cdnUrl },
    ]),
  )

export const getImageFileById = (id: string): ImageFileRecord | undefined =>
  editorImageFileList.find((image) => image.id === id)

export const getIconFileById = (id: string): IconFileRecord | undefined =>
  selectIconFileList(editorStore.getState()).find((icon) => icon.id === id)

/** The address of a picture or an icon, by its id or its name; an address is its own. */
export function resolveResourceUrl(reference: unknown): string | undefined {
  if (isResourceUrl(reference)) return reference
  if (typeof reference !== 'string') return undefined
  const file =
    getImageFileById(reference) ??
    selectIconFileList(editorStore.getState()).find(
      ({ id, name }) => `${name}.svg` === reference || id === reference,
    )
  return file && (file.source || file.cdnUrl)
}

export const addImageFile = (image: ImageFileRecord, index = editorImageFileList.length): void =>
  void editorImageFileList.splice(index, 0, image)

/**
 * The picture is called like its file, with a number when the name is taken. By the hash co-editors tell it from
 * another picture of the same name before it is uploaded.
 */
export function addImageFromFile(file: File, md5 = ''): ImageFileRecord {
  const extension = getFileExtension(file.name)
  const id = findFreeImageId(file.name)
  const image = { id, extension, cdnUrl: '', source: createObjectUrl(file), md5 }
  addImageFile(image)
  return image
}

export const findFreeImageId = (name: string): string =>
  getUniqueFileName(
    name,
    editorImageFileList.map(({ id }) => id),
  )

/** Takes the place of all pictures. */
export function loadImageFileList(images: readonly ImageFileRecord[]): void {
  editorImageFileList.length = 0
  for (const image of images) addImageFile(readSavedFile(image))
}

/** The record of a group keeps the addresses of its members. */
export function setImageFileUrl(groupId: string, key: number | string, url: string): void {
  const { urls } = getImageFileById(groupId) ?? {}
  if (urls) Object.assign(urls, { [key]: url })
}

const isImageInGroup = (groupId: string, imageId: string): boolean =>
  getImageFileById(imageId)?.groupId === groupId

export function renameImageFile(oldId: string, newId: string): void {
  const image = getImageFileById(oldId)
  if (image) image.id = newId
}

/** The members' own ids begin with that of their group. Gives the old and the new ones. */
export function renameImageGroup(oldGroupId: string, newGroupId: string): [string, string][] {
  const renamed: [string, string][] = []
  for (const image of editorImageFileList) {
    if (image.groupId !== oldGroupId) continue
    image.groupId = newGroupId
    const { id, groupImageIndex, extension } = image
    if (groupImageIndex === undefined) continue
    image.id = `${newGroupId}-${groupImageIndex + 1}${extension}`
    renamed.push([id, image.id])
  }
  return renamed
}

const replaceIdPrefix = (oldPrefix: string, newPrefix: string, id: string): string =>
  newPrefix + id.slice(id.indexOf(oldPrefix) + oldPrefix.length)

/** What names the picture, or a member of its group, by the new id. Anything else is given back. */
export function renameImageReference<Reference>(
  oldId: string,
  newId: string,
  reference: Reference,
): Reference | string {
  if (reference === oldId) return newId
  return typeof reference === 'string' && isImageInGroup(oldId, reference)
    ? replaceIdPrefix(oldId, newId, reference)
    : reference
}

interface ActorAction {
  styleList?: { source?: unknown }[]
}

interface ChangedAttribute {
  widgetId: string
  key: string
  value: unknown
}

/** Lets all widgets name the picture, or the members of the group, by the new id. */
export function renameImageReferences(oldId: string, newId: string): ChangedAttribute[] {
  const changed: ChangedAttribute[] = []
  const rename = (reference: unknown) => renameImageReference(oldId, newId, reference)
  for (const { id: widgetId, type, attributes } of editorWidgetMap.values()) {
    for (const key of pictureKeysOf(type)) {
      const value = rename(attributes[key])
      if (value === attributes[key]) continue
      replaceWidgetAttribute(widgetId, key, value)
      changed.push({ widgetId, key, value })
    }
    if (type !== WidgetType.ACTOR_WIDGET) continue
    const actionList = (attributes.actionList as ActorAction[] | undefined) ?? []
    const styles = actionList
      .flatMap(({ styleList = [] }) => styleList)
      .filter(({ source }) => rename(source) !== source)
    for (const style of styles) style.source = rename(style.source)
    if (styles.length) changed.push({ widgetId, key: 'actionList', value: actionList })
  }
  return changed
}

/** Attributes that may name a picture. Types that an author wrote say it themselves. */
function pictureKeysOf(type: string): Set<string> {
  const own = isExtensionType(type) ? (getWidgetTypeEntry(type)?.types.properties ?? []) : []
  const isPicture = ({ valueType }: WidgetPropertyDescriptor) =>
    [valueType].flat().includes('image')
  return new Set([
    'backgroundImage',
    ...(type === WidgetType.IMAGE_WIDGET ? ['fileId'] : []),
    ...own.filter(isPicture).map(({ key }) => key),
  ])
}

/** Image widgets and canvases that show the picture are empty then. */
export function deleteImageFile(id: string): ChangedAttribute[] {
  const clear = (type: WidgetType, key: string) =>
    getWidgetsByType(type).flatMap(({ id: widgetId, attributes }) => {
      if (attributes[key] !== id) return []
      replaceWidgetAttribute(widgetId, key, '')
      return { widgetId, key, value: '' }
    })
  const changed = [
    ...clear(WidgetType.IMAGE_WIDGET, 'fileId'),
    ...clear(WidgetType.CANVAS_WIDGET, 'backgroundImage'),
  ]
  const index = editorImageFileList.findIndex((image) => image.id === id)
  if (index >= 0) editorImageFileList.splice(index, 1)
  return changed
}

const DEFAULT_IMAGE_SIZE: Size = { width: 274, height: 160 }

/** True until the widget gets a picture or another size. */
export const hasDefaultImageSize = ({ size, attributes }: WidgetRecord): boolean =>
  !attributes.fileId &&
  size.width === DEFAULT_IMAGE_SIZE.width &&
  size.height === DEFAULT_IMAGE_SIZE.height

/** Keeps the ratio. */
export function fitIntoScreenSize({ width, height }: Size): Size {
  if (width <= SCREEN_WIDTH && height <= SCREEN_HEIGHT) return { width, height }
  return width / height > SCREEN_WIDTH / SCREEN_HEIGHT
    ? { width: SCREEN_WIDTH, height: (height / width) * SCREEN_WIDTH }
    : { width: (width / height) * SCREEN_HEIGHT, height: SCREEN_HEIGHT }
}

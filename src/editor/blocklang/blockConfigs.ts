import { getAnyWidgetTemplate, type WidgetBlockConfig } from '#work/componentRecords.ts'
import { getAllComponents, getComponent } from '#work/componentRegistry.ts'
import { getWidgetTypeEntry } from '#work/widgetTypeRegistry.ts'

import { screenBlockConfig } from './groups/screenKind.ts'
import type { BlockDeclareGroup } from './registry/blockGroup.ts'

/** What the editor knows of the blocks of one kind of thing: of screens, or of a widget type. */
export interface BlockConfig extends Omit<WidgetBlockConfig, 'blockDeclareGroup'> {
  blockDeclareGroup: BlockDeclareGroup
}

/** The screen's comes first. Widget types may be added and removed while the editor runs. */
const getBlockConfigs = (): BlockConfig[] => [
  screenBlockConfig,
  ...getAllComponents().map(({ blockConfig }) => blockConfig),
]

const byKind = <T>(read: (config: BlockConfig) => T): Record<string, T> =>
  Object.fromEntries(getBlockConfigs().map((config) => [config.type, read(config)]))

/** The types of blocks whose stacks run as handlers. */
export const getTopBlockMap = (): Map<string, true> =>
  new Map(getBlockConfigs().flatMap(({ topBlocks }) => topBlocks.map((type) => [type, true])))

export const getBlockCategoryMap = () => byKind(({ category }) => category)
export const getBlockCategoryClassMap = () => byKind(({ categoryClass }) => categoryClass)
export const getBlockDeclareGroups = (): BlockDeclareGroup[] =>
  getBlockConfigs().map(({ blockDeclareGroup }) => blockDeclareGroup)

const WIDGET_BLOCKS = ['widget_set', 'widget_get', 'widget_method']

/** Which blocks name a thing of the kind, and in which field. */
export const getRenameBlocksInfo = () =>
  byKind(({ renameBlocksInfo: { blocksList, fieldName } }) => ({
    blocksList: [...new Set([...blocksList, ...WIDGET_BLOCKS])],
    fieldName,
  }))

/** The toolbox's blocks for one screen or widget, or for any widget of the type. */
export function getBlockTemplate(kind: string, selected: string, isAny: boolean): string[] {
  const component = getComponent(kind)
  if (isAny && component) {
    if (!component.hasAnyWidget) {
      console.error('anyWidget is not supported')
      return []
    }
    const entry = getWidgetTypeEntry(kind)
    if (entry) return getAnyWidgetTemplate(entry.types)
  }
  const config = getBlockConfigs().find(({ type }) => type === kind)
  return config?.getTemplate(selected) ?? []
}

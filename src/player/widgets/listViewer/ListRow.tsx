import { createElement, memo, type MouseEvent, type ReactNode } from 'react'

import { isDeepEqual } from '#base/deepValues.ts'
import { IconFont } from '#kit/IconFont.tsx'
import type { ListViewerSlotName } from '#work/listViewerTemplates.ts'
import type { ListViewerTemplate } from '#work/widgetTypes.ts'

import { slotKey } from './listViewerModel.ts'
import { emitListViewerChildWidgetPress } from './listViewerOperations.ts'
import { renderListViewerSlot, type ListOfSlots, type SlotContent } from './listViewerSlot.tsx'
import { reportListPress } from './reportListPress.ts'

interface ListRowProps {
  list: ListOfSlots & { template?: ListViewerTemplate; isTiled: boolean }
  /** The slots that show, by name; one whose widget is missing stays empty. */
  slots: Record<string, SlotContent | undefined>
  /** Missing for the template itself. */
  index?: number
}

/** Draws again only when what it shows has changed: among hundreds of rows that decides the speed. */
export const ListRow = memo(function ListRow({ list, slots, index }: ListRowProps) {
  const rowNumber = (index ?? 0) + 1
  const press = (event: MouseEvent) => {
    if (list.isDisabled) return
    // The list takes the presses beside its rows.
    event.stopPropagation()
    reportListPress(list.id, list.type, rowNumber)
  }
  const slot: DrawSlot = (name, className = '') => {
    if (!(name in slots)) return null
    const content = slots[name]
    return (
      <div
        className={`list-row-slot ${className}`}
        onClick={() => {
          if (!list.isDisabled) emitListViewerChildWidgetPress(slotKey(list.id, name), rowNumber)
        }}
      >
        {content && renderListViewerSlot(list, name, content, index)}
      </div>
    )
  }
  return (
    <div className={list.isTiled ? 'list-row list-row-tiled' : 'list-row'} onClick={press}>
      {layOut(list.template, slot)}
    </div>
  )
}, isDeepEqual)

type DrawSlot = (name: ListViewerSlotName, className?: string) => ReactNode

function layOut(template: ListViewerTemplate | undefined, slot: DrawSlot): ReactNode {
  const fold = <IconFont type="icon-fold-left" className="list-row-fold" />
  /** Without a title its place stays empty, so that the rest of the row keeps its place. */
  const titleAbove = (lower?: ListViewerSlotName) => (
    <div className="list-row-texts">
      {slot('titleSlot')}
      {lower && slot(lower, 'list-row-lower')}
    </div>
  )
  const person = () => line(slot('avatarSlot', 'list-row-avatar'), titleAbove('subTitleSlot'))
  switch (template) {
    case 'ONLY_TITLE':
      return line(titleAbove(), fold)
    case 'TITLE_AND_SUBTITLE':
      return line(titleAbove(), slot('subTitleSlot', 'list-row-aside'), fold)
    case 'IMAGE_TITLE_AND_SUBTITLE':
      return line(
        slot('imageSlot', 'list-row-icon'),
        titleAbove(),
        slot('subTitleSlot', 'list-row-aside list-row-aside-narrow'),
        fold,
      )
    case 'AVATAR_AND_TITLE_SUBTITLE':
      return line(slot('avatarSlot', 'list-row-avatar'), titleAbove('subTitleSlot'), fold)
    case 'IMAGE_AND_TITLE_DESC':
      return line(slot('imageSlot', 'list-row-image'), titleAbove('descSlot'), fold)
    case 'AVATAR_TITLE_SUBTITLE_AND_IMAGE_DESC':
      return (
        <>
          {person()}
          {slot('bannerSlot', 'list-row-banner')}
          {slot('descSlot')}
        </>
      )
    case 'IMAGE_AND_AVATAR_TITLE_SUBTITLE_AND_DESC':
      return (
        <>
          {slot('bannerSlot', 'list-row-banner')}
          {person()}
          {slot('descSlot')}
        </>
      )
    case undefined:
      return null
  }
}

const line = (...parts: ReactNode[]) =>
  createElement('div', { className: 'list-row-line' }, ...parts)

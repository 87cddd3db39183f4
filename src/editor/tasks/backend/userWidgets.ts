// The extension widgets that users have made, and how often widgets are used.
import { httpClient } from '#base/httpClient.ts'
import { generateId } from '#base/ids.ts'
import { environmentConfig } from '#base/settings.ts'
import { readStoredText, writeStoredText } from '#base/storage.ts'
import type { UserWidget } from '#editor/store/records.ts'
import { readReply } from '#services/cloudReplies.ts'
import { getComponent } from '#work/componentRegistry.ts'
import {
  isExtensionType,
  isSafeExtensionType,
  stripExtensionPrefix,
} from '#work/widgetTypeRegistry.ts'

import { refusal, serviceAddress } from './requests.ts'

/**
 * Asks for one page of extension widgets and turns the service's items into the editor's
 * UserWidget records; on another path, it posts one usage record for a reported widget type. Both
 * paths share the numbers 1 and 2 for visible and invisible widgets. The list request throws when
 * the service refuses it, while a usage report returns before its request has ended and ignores
 * its failure. Reports without a user id carry a guest id from stored text.
 */
interface WidgetItem {
  id: number
  widget_code: string
  widget_name: string
  icon: string
  resource_url: string
  widget_type: number
}

const VISIBLE = 1
const INVISIBLE = 2

export async function getUserWidgetList(
  page: number,
  pageSize: number,
  widgetType?: number,
): Promise<UserWidget[]> {
  const params = { widget_type: widgetType, current_page: page, page_size: pageSize }
  const address = serviceAddress('/web/user/widget/list')
  const reply = readReply<{ items?: WidgetItem[] } | null>(
    await httpClient.get(address, { params }),
  )
  if (reply.code !== 200) throw refusal(reply)
  // With code 200, missing data or items that aren't an array give an empty list instead of an
  // error.
  const items = reply.data?.items
  return (Array.isArray(items) ? items : []).map((item) => ({
    id: item.id,
    type: item.widget_code,
    widgetName: item.widget_name,
    icon: item.icon,
    cdnUrl: item.resource_url,
    isInvisibleWidget: item.widget_type === INVISIBLE,
  }))
}

/** Nobody waits for it. Types that the editor doesn't offer aren't counted. */
export function reportWidgetUsage(type: string, userId?: number | string): void {
  const component = getComponent(type)
  if (!component) return
  const isSafe = isSafeExtensionType(type)
  // A safe extension type goes out without its prefix and with source 2, another extension type in
  // full with 3, and everything else with 1. The safe test comes first, so a type that passes both
  // gets 2.
  const body = {
    widget_code: isSafe ? stripExtensionPrefix(type, true) : type,
    widget_type: component.isInvisibleWidget ? INVISIBLE : VISIBLE,
    source_type: isSafe ? 2 : isExtensionType(type) ? 3 : 1,
    user_id: userId === undefined ? getGuestId() : String(userId),
  }
  const address = `${environmentConfig.serverHost}/data-center/widget`
  httpClient.post(address, body).catch(() => {
    // Only counting fails then.
  })
}

function getGuestId(): string {
  const known = readStoredText('guestId')
  // An empty stored text counts as no id, so a new one is made and stored for the next report.
  if (known) return known
  const id = generateId('GUEST')
  writeStoredText('guestId', id)
  return id
}

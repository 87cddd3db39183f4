// What newcomers begin with: courses with a video, and works to build on.
import { describeRequestFailure, httpClient } from '#base/httpClient.ts'
import type { CourseListItem, TemplateListItem } from '#editor/store/records.ts'
import type { CloudResponse } from '#services/cloudReplies.ts'

import { serviceAddress } from './requests.ts'

interface CourseItem {
  id: number | string
  gif: string
  preview: string
  title: string
  kzb_url: string
  video_url: string
  course_intro: string
}

interface SampleItem {
  id: number | string
  name: string
  gif_url: string
  preview_url: string
  kzb_url: string
}

/**
 * Course ids keep the form in which they come, number or text.
 */
export const getCourseList = async (): Promise<CourseListItem[]> =>
  (await getItems<CourseItem>('/primary-course/list')).map((item) => ({
    id: item.id,
    gif: item.gif,
    preview: item.preview,
    title: item.title,
    kzbUrl: item.kzb_url,
    videoUrl: item.video_url,
    courseIntro: item.course_intro,
  }))

/**
 * Ids become texts here, so 12 and '12' give the same id.
 */
export const getSampleList = async (): Promise<TemplateListItem[]> =>
  (await getItems<SampleItem>('/sample/list')).map((item) => ({
    id: String(item.id),
    name: item.name,
    gif: item.gif_url,
    image: item.preview_url,
    kzbUrl: item.kzb_url,
  }))

/** None when the service refuses. */
async function getItems<Item>(path: string): Promise<Item[]> {
  let reply: CloudResponse<{ items: Item[] }>
  try {
    reply = (await httpClient.get<typeof reply>(serviceAddress(path))).data
  } catch (failure) {
    // Reached when the request itself fails; the error then carries a description of that failure
    // in place of the original one.
    throw new Error(describeRequestFailure(failure))
  }
  // Callers can't tell a refusal from a list that is truly empty.
  if (reply.code !== 200) return []
  // An accepted reply must hold an array, even an empty one. Anything else is an error, so that a
  // malformed reply isn't taken for an empty list.
  if (!Array.isArray(reply.data?.items)) throw new Error(`the reply of ${path} has no list`)
  return reply.data.items
}

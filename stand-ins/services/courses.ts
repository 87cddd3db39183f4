import { readFile } from 'node:fs/promises'

import { accept, type Service, type ServiceRequest } from './server.ts'

/** What newcomers begin with: a lesson with its video, and a finished work. */
export const courses: Service = () => {
  const fileOf = ({ headers }: ServiceRequest, name: string) =>
    `http://${headers.get('host')}/courses/${name}`

  return {
    'GET /velamin/primary-course/list': (request) => {
      const lesson = {
        id: 1,
        title: '第一课：让按钮开口说话',
        course_intro: '放一个按钮，拼三块积木，再点一点它',
        gif: fileOf(request, 'cover.svg'),
        preview: fileOf(request, 'cover.svg'),
        kzb_url: fileOf(request, 'breathing.json'),
        video_url: fileOf(request, 'lesson.mp4'),
      }
      return accept({ items: [lesson] })
    },
    'GET /velamin/sample/list': (request) => {
      const sample = {
        id: 1,
        name: '今天吃什么',
        gif_url: fileOf(request, 'cover.svg'),
        preview_url: fileOf(request, 'cover.svg'),
        kzb_url: fileOf(request, 'wheel.json'),
      }
      return accept({ items: [sample] })
    },
    'GET /courses/cover.svg': () =>
      new Response(
        '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 180"><path fill="#eaf1fe" d="M0 0h320v180H0z"/><rect x="40" y="50" width="120" height="24" rx="5" fill="#ffab19"/><rect x="40" y="76" width="96" height="24" rx="5" fill="#2f6fed"/><rect x="216" y="30" width="64" height="120" rx="8" fill="#fff"/></svg>',
        { headers: { 'content-type': 'image/svg+xml' } },
      ),
    'GET /courses/lesson.mp4': async () =>
      new Response(await readFile('stand-ins/services/lesson.mp4'), {
        headers: { 'content-type': 'video/mp4' },
      }),
    'GET /courses/:project.json': async ({ names }) =>
      new Response(await readFile(`samples/projects/${names.project}.json`)),
  }
}

// Keeps the works that the editor plays, on the page's own origin. The maker's server does more with them.
import type { Connect } from 'vite'

import { readBody } from './services/incoming.ts'

const PATH = '/editor/service/compile'

export function previewService(): Connect.NextHandleFunction {
  const works = new Map<string | null, unknown>()
  return (request, response, next) => {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost')
    if (pathname !== PATH) return next()
    if (request.method !== 'POST') {
      response.setHeader('content-type', 'application/json')
      response.end(JSON.stringify(works.get(searchParams.get('id')) ?? null))
      return
    }
    readBody(request)
      .then((body) => {
        if (!body) return response.writeHead(413).end()
        const { id, data } = JSON.parse(body.toString()) as { id: string; data: object }
        // Most of the text is blocks, and whoever plays a work needs their program alone.
        works.set(String(id), { ...data, blockJsonMap: undefined })
        return response.end()
      })
      .catch((error: Error) => response.writeHead(400).end(error.message))
  }
}

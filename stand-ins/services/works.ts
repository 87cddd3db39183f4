import { accept, done, refuse, type Service, type ServiceRequest } from './server.ts'

interface Work {
  name: string
  preview_url: string
  /** The saved project. */
  kzb_url: string
  /** The packaged work that was published last. */
  kzbc_url: string
  /** Whether several people edit it. */
  is_shared?: boolean
}

/** The works that people save and publish. */
export const works: Service = () => {
  const works = new Map<string, Work>()
  /** Each save leaves one, numbered from 1. */
  const archives: { kzb_url: string }[] = []
  let isSignedIn = true
  let lastId = 100_000

  const forUsers = (answer: (request: ServiceRequest) => unknown) => (request: ServiceRequest) =>
    isSignedIn ? answer(request) : Response.json(refuse(401, '请先登录'), { status: 401 })

  const onWork =
    (answer: (work: Work, request: ServiceRequest) => unknown) => (request: ServiceRequest) => {
      const work = works.get(request.names.id ?? '')
      if (!work) return { ...refuse(40500103, '作品不存在'), data: null }
      return done(answer(work, request))
    }

  const publish = onWork((work, { json }) => {
    work.kzbc_url = (json() as Work).kzbc_url
  })

  return {
    // A switch: sessions end while their users go on building.
    'PUT /session': ({ json }) => {
      ;({ isSignedIn } = json() as { isSignedIn: boolean })
      return accept(null)
    },

    'POST /velamin/web/work': forUsers(({ json }) => {
      const work_id = ++lastId
      const work = { ...(json() as Work), kzbc_url: '' }
      works.set(String(work_id), work)
      archives.push({ kzb_url: work.kzb_url })
      return done({ work_id })
    }),
    'PUT /velamin/web/work': forUsers((request) => {
      const { id, ...changes } = request.json() as Work & { id: string }
      const change = onWork((work) => {
        Object.assign(work, changes)
        archives.push({ kzb_url: work.kzb_url })
        return { work_id: id }
      })
      return change({ ...request, names: { id: String(id) } })
    }),
    'GET /velamin/web/token': ({ query }) => {
      const id = query.get('work_id') ?? ''
      return accept(works.has(id) ? `token of work ${id}` : null)
    },
    'GET /velamin/web/work/archive/:number': ({ names }) =>
      done(archives[Number(names.number) - 1]),
    'GET /velamin/web/work/:id/load': onWork(({ name, kzb_url, kzbc_url, is_shared }) => ({
      name,
      kzb_url,
      kzbc_url,
      is_shared,
    })),
    'PUT /velamin/web/work/:id/share': onWork((work) => {
      work.is_shared = true
    }),
    'PUT /velamin/web/work/:id/publish': publish,
    'PUT /velamin/web/work/:id/publish_h5': publish,
  }
}

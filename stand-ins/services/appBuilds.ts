import { accept, refuse, type Service } from './server.ts'

interface Build {
  work: unknown
  info: { pack_label: string; apk_name: string; apk_icon: string; app_splash: string }
  progress: number[]
}

/** Makes no app: it keeps the packaged work, which "npm start -- file" plays. */
export const appBuilds: Service = () => {
  const builds = new Map<string, Build>()
  const lastBuilds = new Map<string, Build>()

  return {
    'POST /velamin/web/build': ({ json }) => {
      const { name, data, icon, appSplash, workId } = json() as Record<string, string>
      const pack_label = `build${builds.size + 1}`
      const info = { pack_label, apk_name: name!, apk_icon: icon!, app_splash: appSplash! }
      const build = { work: data, info, progress: [0, 40, 80, 100] }
      builds.set(pack_label, build)
      lastBuilds.set(String(workId), build)
      return accept({ pack_label })
    },
    'GET /velamin/web/apk/info/latest': ({ query }) =>
      accept(lastBuilds.get(query.get('work_id') ?? '')?.info ?? null),
    'GET /velamin/web/build/progress': ({ query }) => {
      const build = builds.get(query.get('pack_label') ?? '')
      if (!build) return refuse(40400001, '没有这次打包')
      const { progress } = build
      return accept({ progress: progress.length > 1 ? progress.shift() : progress[0] })
    },
    'PUT /velamin/web/apk/pack/stop': ({ query }) => {
      const build = builds.get(query.get('pack_label') ?? '')
      if (build) build.progress = [-2]
      return { ...accept(null), success: true }
    },
    'GET /velamin/web/apk/info': ({ query, headers }) => {
      const label = query.get('pack_label') ?? ''
      const apk_url = `http://${headers.get('host')}/packaged-works/${label}.json`
      return accept(builds.has(label) ? { apk_url, version: '1' } : null)
    },
    'GET /packaged-works/:label.json': ({ names }) => builds.get(names.label ?? '')?.work,
  }
}

import { accept, refuse, type Service } from './server.ts'

interface Build {
  info: { pack_label: string; apk_name: string; apk_icon: string; app_splash: string }
  progress: number[]
}

/** Makes no app: it keeps the packaged work, which "npm start -- file" plays. */
export const appBuilds: Service = ({ storage }) => {
  const builds = storage.records<Build>('builds')
  const packagedWorks = storage.records<unknown>('packaged works')
  /** By the work's id. */
  const lastLabels = storage.records<string>('last builds')

  return {
    'POST /velamin/web/build': ({ json }) => {
      const { name, data, icon, appSplash, workId } = json() as Record<string, string>
      const pack_label = `build${storage.newId('builds')}`
      const info = { pack_label, apk_name: name!, apk_icon: icon!, app_splash: appSplash! }
      packagedWorks.set(pack_label, data)
      builds.set(pack_label, { info, progress: [0, 40, 80, 100] })
      lastLabels.set(String(workId), pack_label)
      return accept({ pack_label })
    },
    'GET /velamin/web/apk/info/latest': ({ query }) => {
      const label = lastLabels.get(query.get('work_id') ?? '')
      return accept((label && builds.get(label)?.info) ?? null)
    },
    'GET /velamin/web/build/progress': ({ query }) => {
      const label = query.get('pack_label') ?? ''
      const build = builds.get(label)
      if (!build) return refuse(40400001, '没有这次打包')
      const [progress, ...later] = build.progress
      if (later.length) builds.set(label, { ...build, progress: later })
      return accept({ progress })
    },
    'PUT /velamin/web/apk/pack/stop': ({ query }) => {
      const label = query.get('pack_label') ?? ''
      const build = builds.get(label)
      if (build) builds.set(label, { ...build, progress: [-2] })
      return { ...accept(null), success: true }
    },
    'GET /velamin/web/apk/info': ({ query, headers }) => {
      const label = query.get('pack_label') ?? ''
      const apk_url = `http://${headers.get('host')}/packaged-works/${label}.json`
      return accept(builds.get(label) ? { apk_url, version: '1' } : null)
    },
    'GET /packaged-works/:label.json': ({ names }) => packagedWorks.get(names.label ?? '') ?? null,
  }
}

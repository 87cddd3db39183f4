import type { Service } from './server.ts'

/** Takes files and serves them again: the token service, the storage and the file server in one. */
export const uploads: Service = () => {
  const files = new Map<string, File>()
  let count = 0
  return {
    'GET /otter/rumple/cdn/token/:count': ({ names, query }) => ({
      data: Array.from({ length: Number(names.count) }, () => {
        const folder = query.get('prefix')?.replace(/\/?$/, '/')
        const extension = query.get('type')?.replace(/.*\/|\+.*/g, '')
        const filename = `${folder}${++count}.${extension}`
        return { filename, token: `may store ${filename}` }
      }),
    }),
    'POST /': async ({ headers, body }) => {
      const form = await new Response(new Uint8Array(body), { headers }).formData()
      const [token, file, key] = ['token', 'file', 'key'].map((name) => form.get(name))
      if (
        [...form.keys()].join() !== 'token,file,key' ||
        !(file instanceof File) ||
        typeof key !== 'string'
      ) {
        return Response.json({ error: 'token, file and key, in this order' }, { status: 400 })
      }
      if (token !== `may store ${key}`)
        return Response.json({ error: 'bad token' }, { status: 401 })
      files.set(key, file)
      return { hash: `size${file.size}`, key }
    },
    'GET /(?<key>tovi/.+)': ({ names }) => {
      const file = files.get(names.key ?? '')
      return file ? new Response(file) : new Response(null, { status: 404 })
    },
  }
}

import { accept, type Service } from './server.ts'

const done = () => ({ ...accept(null), success: true })

/** What authors do with the data that their works keep in the cloud. */
export const cloudAdministration: Service = () => ({
  'PUT /velamin/webdb/admin/dict/migrate': done,
  'PUT /velamin/webdb/admin/dict/:id': done,
  'DELETE /velamin/webdb/admin/dict/:id': done,
  'PUT /velamin/clouddb/:id': ({ names, json }) => ({
    ...accept({ id: names.id, ...(json() as object) }),
    success: true,
  }),
  'DELETE /velamin/clouddb/reference': done,
})

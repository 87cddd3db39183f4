import { accept, type Service } from './server.ts'

/** Signed requests carry the time of the service, not that of the phone. */
export const clock: Service = () => ({
  'GET /velamin/clouddb/currentTime': () => accept(Math.floor(Date.now() / 1000)),
})

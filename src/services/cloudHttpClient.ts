import { createHttpClient } from '#base/httpClient.ts'

/** For cloud dictionaries, which answer at once or not at all. */
export const cloudHttpClient = createHttpClient(5000)

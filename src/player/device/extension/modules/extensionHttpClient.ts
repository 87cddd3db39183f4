import axios from 'axios'

import { isAllowedRequestUrl } from '#base/urls.ts'

/** The module "axios". */
export const extensionHttpClient = axios.create()

// Nobody's password is to be sent from a widget to the log-in of our own services.
extensionHttpClient.interceptors.request.use((request) => {
  const { method, baseURL, url } = request
  const address = extensionHttpClient.getUri({ baseURL, url })
  const isPost = method?.toUpperCase() === 'POST'
  if (isPost && address && !isAllowedRequestUrl(address)) request.data = ''
  return request
})

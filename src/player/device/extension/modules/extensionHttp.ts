import { shellPlugin, type HttpPlugin } from '#player/core/shellPlugins.ts'

const http = () => shellPlugin('cordova.plugin.http')
const ignore = () => {}

/** The module "http". Outside the phone's shell each call throws. */
export const extensionHttp: Omit<HttpPlugin, 'sendRequest'> = {
  setHeader: (host, name, value) => http().setHeader(host, name, value),
  setDataSerializer: (name) => http().setDataSerializer(name),
  setRequestTimeout: (seconds) => http().setRequestTimeout(seconds),
  getCookieString: (address) => http().getCookieString(address),
  setCookie: (address, cookie, options = {}) => http().setCookie(address, cookie, options),
  clearCookies: () => http().clearCookies(),
  removeCookies: (address, done = ignore) => http().removeCookies(address, done),
  get: (address, parameters = {}, headers = {}, done = ignore, failed = ignore) =>
    http().get(address, parameters, headers, done, failed),
  post: sends('post'),
  put: sends('put'),
  patch: sends('patch'),
  head: sends('head'),
  options: sends('options'),
  downloadFile: (address, parameters, headers, filePath, done = ignore, failed = ignore) =>
    http().downloadFile(address, parameters, headers, filePath, done, failed),
  uploadFile: (address, parameters, headers, filePath, fieldName, done = ignore, failed = ignore) =>
    http().uploadFile(address, parameters, headers, filePath, fieldName, done, failed),
  abort: (requestId) => http().abort(requestId),
}

function sends(method: 'post' | 'put' | 'patch' | 'head' | 'options'): HttpPlugin['post'] {
  return (address, data, headers, done = ignore, failed = ignore) =>
    http()[method](address, data, headers, done, failed)
}

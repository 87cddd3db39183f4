// What applications get as `TU`.
export * as base from './base.ts'
export * as dom from './dom.ts'
export { is } from './platform.ts'

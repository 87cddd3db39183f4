// What this app itself brings for extension widgets: one small part to load.
export { pedometer } from '../../widgets/pedometer/pedometer.ts'
export { extensionHttp } from './extensionHttp.ts'
export { extensionWebSocket } from './extensionWebSocket.ts'
export { stepper } from './stepper.ts'

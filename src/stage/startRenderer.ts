import {
  AbstractRenderer,
  Application,
  type ApplicationOptions,
  CanvasRenderer,
  isWebGLSupported,
  WebGLRenderer,
} from 'pixi.js'

/**
 * What the application's own `init` does, which lets its caller go on before it is ready. Nothing in it has
 * to wait when the code is here, and hosts make their scenes right away.
 */
export function startRenderer(app: Application, given: Partial<ApplicationOptions>): void {
  const isCanvas = given.preference === 'canvas' || !isWebGLSupported()
  const renderer = isCanvas ? new CanvasRenderer() : new WebGLRenderer()
  const { systems, renderPipes, renderPipeAdaptors } = renderer['config']
  renderer['_addSystems'](systems)
  renderer['_addPipes'](renderPipes, renderPipeAdaptors)
  const defaults = systems.map(({ value }) => (value as { defaultOptions?: object }).defaultOptions)
  // Of two systems that name the same option the first one decides.
  const options = Object.assign({}, AbstractRenderer.defaultOptions, ...defaults.reverse(), given)
  renderer._roundPixels = options.roundPixels ? 1 : 0
  for (const system of renderer.runners.init.items) system.init(options)
  renderer['_initOptions'] = options
  app.renderer = renderer
  for (const plugin of Application._plugins) plugin.init.call(app, options)
}

import {
  AbstractRenderer,
  Application,
  type ApplicationOptions,
  CanvasRenderer,
  isWebGLSupported,
  WebGLRenderer,
} from 'pixi.js'

/**
 * Does what the application's own `init` does, but at once: hosts make their scenes right away, and `init` would
 * return before the renderer is ready. Nothing has to wait here, since the renderer's code is loaded.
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

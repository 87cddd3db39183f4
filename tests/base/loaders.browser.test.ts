import { expect, test } from 'vitest'

import { loadFontFace, loadScript, loadStylesheet } from '#base/loaders.ts'

test('a script has run and a stylesheet applies when its promise resolves', async () => {
  await loadScript('data:text/javascript,window.hasRun=true')
  expect(Reflect.get(window, 'hasRun')).toBe(true)
  await loadStylesheet('data:text/css,body{order:7}')
  expect(getComputedStyle(document.body).order).toBe('7')
})

test('what cannot be loaded rejects, and a broken font leaves the page without it', async () => {
  const missing = new URL('/no-such-file', location.href).href.replace(location.port, '1')
  await expect(loadScript(missing)).rejects.toThrow("can't load")
  await expect(loadStylesheet(missing)).rejects.toThrow("can't load")
  await expect(loadFontFace('broken', 'data:font/woff,none')).rejects.toBeInstanceOf(Error)
  expect([...document.fonts].map(({ family }) => family)).not.toContain('broken')
})

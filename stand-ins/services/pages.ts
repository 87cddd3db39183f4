import type { Service } from './server.ts'

/** A small web page of somebody else, for the widgets that show one. */
export const pages: Service = () => ({
  'GET /pages/weather': () =>
    new Response(WEATHER, { headers: { 'content-type': 'text/html; charset=utf-8' } }),
})

const WEATHER = `<!doctype html>
<meta name="viewport" content="width=device-width" />
<title>天气</title>
<style>
  body { margin: 0; padding: 16px; font: 14px/1.6 sans-serif; color: #24405c; background: #e8f4ff }
  h1 { margin: 0; font-size: 32px; line-height: 1.3 }
</style>
<p>今天 · 晴</p>
<h1>23°</h1>
<p>微风，适合出门走走。</p>
`

import type { Service } from './server.ts'

/** What somebody else has on the web, for the widgets that show it or ask for it. */
export const pages: Service = () => ({
  'GET /pages/weather': () => page('text/html; charset=utf-8', WEATHER),
  'GET /pages/weather.json': () =>
    page('application/json', '{ "station": 58457000000000000001, "celsius": 23.0 }'),
  'GET /pages/city.txt': () => page('text/plain; charset=gbk', HANGZHOU_IN_GBK),
  'POST /pages/guests': ({ body }) => page('text/plain', `welcome ${body.toString()}`),
})

const page = (type: string, content: BodyInit) =>
  new Response(content, { headers: { 'content-type': type } })

const HANGZHOU_IN_GBK = new Uint8Array([0xba, 0xbc, 0xd6, 0xdd])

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

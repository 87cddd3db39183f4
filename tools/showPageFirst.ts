import type { Plugin } from 'vite'

const STYLES = /\s*<link rel="stylesheet".*>/g

/** Browsers draw nothing before the styles in a page's head have come: so we put the styles at the page's end. */
export const showPageFirst = (): Plugin => ({
  name: 'show-page-first',
  transformIndexHtml: {
    order: 'post',
    handler(html) {
      const styles = html.match(STYLES) ?? []
      return html.replace(STYLES, '').replace('</body>', `${styles.join('')}\n  </body>`)
    },
  },
})

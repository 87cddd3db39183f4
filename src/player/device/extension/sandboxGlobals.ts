/** The editor plays no work with a shipped widget whose code holds one of these. */
export const FORBIDDEN_CODE_PATTERNS = ['parent.location', 'top.location']

/**
 * What the code of extension widgets finds under these names in place of the page's own objects.
 * This keeps authors from harming the player by accident. It is no protection: nothing may rely on it.
 */
export const sandboxGlobals = () => ({
  window: undefined,
  document: { getElementById: findElementOfWork },
  history: undefined,
  navigator: { userAgent: navigator.userAgent },
  localStorage: undefined,
  top: undefined,
  self: undefined,
  parent: undefined,
  frames: undefined,
  opener: undefined,
  fetch: undefined,
  XMLHttpRequest: undefined,
  location: undefined,
  open: undefined,
  alert: undefined,
  confirm: undefined,
  prompt: undefined,
  print: undefined,
  sessionStorage: undefined,
  postMessage: undefined,
  eval: () => console.error('eval is not implemented'),
})

/** Widgets are made before anything is drawn, and may ask then already. */
function findElementOfWork(id: string): Element | null {
  const root = document.getElementById('rootPlayer')
  return (id && root?.querySelector(`#${CSS.escape(id)}`)) || null
}

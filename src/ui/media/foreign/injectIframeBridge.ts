import tellHost from './iframeBridge.js?raw'

/** What may stand before the first element without a meaning of its own there. */
const documentPrologue = /^\uFEFF?(?:\s|<!--[\s\S]*?-->)*(?:<!doctype[^>]*>)?/i

/** Puts our script first: at its end a page may be cut, or hold a tag that was never closed. */
export const injectIframeBridge = (html: string): string =>
  html.replace(documentPrologue, (start) => `${start}<script>${tellHost}</script>`)

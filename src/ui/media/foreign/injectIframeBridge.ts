import bridgeScript from './iframeBridge.js?raw'

/** Everything before the first element. The doctype has to stay in front, or the page switches to quirks mode. */
const documentPrologue = /^\uFEFF?(?:\s|<!--[\s\S]*?-->)*(?:<!doctype[^>]*>)?/i

/** Injects the script at the start, because a page may be cut off or have unclosed tags at its end. */
export const injectIframeBridge = (html: string): string =>
  html.replace(documentPrologue, (prologue) => `${prologue}<script>${bridgeScript}</script>`)

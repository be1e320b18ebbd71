/** URLs of the back end's WebSockets, for messages and for calls. */
export const backendSocketUrls = {
  /** Set at startup, because the back end is chosen in a higher layer. Empty means the page's own origin. */
  origin: '',
  forPath: (path: string): string =>
    `${(backendSocketUrls.origin || location.origin).replace(/^http/, 'ws')}${path}`,
}

/** The connections that the back end holds open: for messages, and for calls. */
export const backendSockets = {
  /** Of the back end. The start fills it in, for the choice between back ends is made in a room above. */
  origin: '',
  urlFor: (path: string): string =>
    `${(backendSockets.origin || location.origin).replace(/^http/, 'ws')}${path}`,
}

/** What the back end answers; every other address belongs to the app. */
export const backendPaths = ['/api', '/im', '/rtc', '/files', '/subscription', '/terms', '/privacy', '/dev']

export const isBackendPath = (path: string) =>
  backendPaths.some((start) => path === start || path.startsWith(`${start}/`))

/** Paths that the back end serves. All others belong to the app. */
export const backendPaths = ['/api', '/im', '/rtc', '/files', '/subscription', '/terms', '/privacy', '/dev']

export const isBackendPath = (path: string) =>
  backendPaths.some((prefix) => path === prefix || path.startsWith(`${prefix}/`))

/** Undefined where the browser keeps no data of sites: even a look at it throws there. */
export function getWebStorage(name: 'localStorage' | 'sessionStorage'): Storage | undefined {
  try {
    return globalThis[name]
  } catch {
    return undefined
  }
}

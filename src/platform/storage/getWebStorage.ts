/** Undefined if the browser blocks site data. Even reading the property throws then. */
export function getWebStorage(name: 'localStorage' | 'sessionStorage'): Storage | undefined {
  try {
    return globalThis[name]
  } catch {
    return undefined
  }
}

import { isObject } from './Codec'

const maxTextLength = 200_000
const defaultMaxItems = 500
const maxDepth = 30

/**
 * Limits the size of JSON from users, so that nobody can freeze other phones or the back end with a list of 100,000
 * images. Removes keys that break string conversion. Use the result: objects are modified in place, because copying
 * each message would take time, but lists and texts aren't.
 */
export function sanitizeJson<T>(value: T, maxItems?: number, depth?: number): T
export function sanitizeJson(value: unknown, maxItems = defaultMaxItems, depth = maxDepth): unknown {
  // Half an emoji, which truncation can leave, would make `encodeURIComponent` throw.
  if (typeof value === 'string') return value.slice(0, maxTextLength).toWellFormed()
  if (Array.isArray(value)) {
    return depth > 0 ? value.slice(0, maxItems).map((each) => sanitizeJson(each, maxItems, depth - 1)) : []
  }
  if (!isObject(value)) return value
  if (depth === 0) return {}
  for (const key in value) {
    // A custom "toString" would make string conversion throw.
    if (key in Object.prototype) delete value[key]
    else value[key] = sanitizeJson(value[key], maxItems, depth - 1)
  }
  return value
}

import { isObject } from './Codec'

const maxTextLength = 200_000
const defaultMaxItems = 500
const maxDepth = 30

/**
 * Limits the size of JSON from users, so that nobody can freeze other phones or the back end with a list of 100,000
 * images. Modifies the value in place, because copying each message would take time.
 */
export function trimJsonInPlace<T>(value: T, maxItems?: number, depth?: number): T
export function trimJsonInPlace(value: unknown, maxItems = defaultMaxItems, depth = maxDepth): unknown {
  // Half an emoji, which truncation can leave, would make `encodeURIComponent` throw.
  if (typeof value === 'string') return value.slice(0, maxTextLength).toWellFormed()
  if (Array.isArray(value)) {
    return depth > 0 ? value.slice(0, maxItems).map((each) => trimJsonInPlace(each, maxItems, depth - 1)) : []
  }
  if (!isObject(value)) return value
  if (depth === 0) return {}
  for (const key in value) {
    // A custom "toString" would make string conversion throw.
    if (key in Object.prototype) delete value[key]
    else value[key] = trimJsonInPlace(value[key], maxItems, depth - 1)
  }
  return value
}

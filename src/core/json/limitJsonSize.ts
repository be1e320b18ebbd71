import { isObject } from './Codec'

const maxTextLength = 200_000
const defaultMaxItems = 500
const maxDepth = 30

/**
 * What somebody wrote, in JSON, without what is beyond all measure: nobody freezes a friend's phone, or the back end,
 * with a list of a hundred thousand pictures. It changes the value itself, for a copy of each message would take time.
 */
export function limitJsonSize<T>(value: T, mostItems?: number, depth?: number): T
export function limitJsonSize(value: unknown, mostItems = defaultMaxItems, depth = maxDepth): unknown {
  // Half an emoji, as a cut leaves it, can't stand in an address.
  if (typeof value === 'string') return value.slice(0, maxTextLength).toWellFormed()
  if (Array.isArray(value)) {
    return depth > 0 ? value.slice(0, mostItems).map((each) => limitJsonSize(each, mostItems, depth - 1)) : []
  }
  if (!isObject(value)) return value
  if (depth === 0) return {}
  for (const key in value) {
    // A "toString" of somebody's own would make an error of each place that takes the value for a text.
    if (key in Object.prototype) delete value[key]
    else value[key] = limitJsonSize(value[key], mostItems, depth - 1)
  }
  return value
}

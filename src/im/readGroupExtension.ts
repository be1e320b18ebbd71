import { inAppLogUtil } from '../core/inAppLogUtil'

/** The kinds of groups by `group_type`. A group without one is an ordinary group. */
export const GroupType = { ordinary: -1, assistant: 0, persona: 6, game: 10 } as const

/** The object that the back end keeps with a group; an empty one when there is none or it can't be read. */
export function readGroupExtension(text: string): Record<string, unknown> {
  if (text === '') return {}
  try {
    const value: unknown = JSON.parse(text)
    const isObject = typeof value === 'object' && value !== null && !Array.isArray(value)
    return isObject ? (value as Record<string, unknown>) : {}
  } catch (error) {
    inAppLogUtil.logError(`agora: 群组类型转换错误:${error}`)
    return {}
  }
}

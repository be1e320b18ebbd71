import { inAppLogUtil } from '../core/inAppLogUtil'
import { type Decoded, integer, mapOf, recordOf, required, strictly } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import type { ImGroupId } from '../model/group/ids'

const ForwardUsage = recordOf({
  count: required(integer),
  /** Milliseconds since the epoch. */
  time: required(integer),
})
export type ForwardUsage = Decoded<typeof ForwardUsage>

const maxGroups = 10

/** The groups to which the user forwards messages most often, stored on this device. */
export const forwardTargets = {
  /** Counts a forwarded message. If there are too many groups, drops the least used one. */
  addForwardGroup(imGroupId: ImGroupId, imUserId: string): void {
    const groups = forwardTargets.loadForwardGroup(imUserId) ?? {}
    groups[imGroupId] = { count: (groups[imGroupId]?.count ?? 0) + 1, time: Date.now() }
    let entries = Object.entries(groups)
    if (entries.length > maxGroups) entries = entries.sort(leastUsedFirst).slice(1)
    const text = JSON.stringify(Object.fromEntries(entries))
    inAppLogUtil.logInfo(`Forwarded to: ${text}`)
    locator.find(StorageService).storage.set(forwardTargets.forwardKey(imUserId), text)
  },

  /** Most used first. */
  forwardList: (imUserId: string): [imGroupId: ImGroupId, usage: ForwardUsage][] =>
    Object.entries(forwardTargets.loadForwardGroup(imUserId) ?? {}).sort((a, b) => leastUsedFirst(b, a)),

  loadForwardGroup: (imUserId: string): Record<ImGroupId, ForwardUsage> | undefined =>
    locator
      .find(StorageService)
      .readRecord(forwardTargets.forwardKey(imUserId), strictly(mapOf(ForwardUsage))),

  forwardKey: (imUserId: string): string => `forward-group-frequency-lru-${imUserId}`,
}

function leastUsedFirst([, a]: [string, ForwardUsage], [, b]: [string, ForwardUsage]): number {
  return a.count - b.count || a.time - b.time
}

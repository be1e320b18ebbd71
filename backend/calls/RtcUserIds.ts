import type { Collection, Store } from '../Store'

/** Numeric user ids for the voice service, the same in all channels. */
export class RtcUserIds {
  private readonly rtcIds: Collection<number>
  private readonly accountIds = new Map<number, string>()

  constructor(store: Store) {
    this.rtcIds = store.collection('calls.users')
    for (const [accountId, rtcId] of this.rtcIds.entries()) this.accountIds.set(rtcId, accountId)
  }

  /** Assigns an id to users who have none yet. */
  rtcIdOf(accountId: string): number {
    const existing = this.rtcIds.get(accountId)
    if (existing) return existing
    const rtcId = Math.max(1000, ...this.accountIds.keys()) + 1
    this.rtcIds.put(accountId, rtcId)
    this.accountIds.set(rtcId, accountId)
    return rtcId
  }

  accountIdOf(rtcId: number): string | undefined {
    return this.accountIds.get(rtcId)
  }
}

import type { Collection, Store } from '../Store'

/** The voice service knows people by numbers, the same in all channels. */
export class RtcUserIds {
  private readonly rtcIds: Collection<number>
  private readonly accountIds = new Map<number, string>()

  constructor(store: Store) {
    this.rtcIds = store.collection('calls.users')
    for (const [accountId, number] of this.rtcIds.entries()) this.accountIds.set(number, accountId)
  }

  rtcIdOf(accountId: string): number {
    const known = this.rtcIds.get(accountId)
    if (known) return known
    const number = Math.max(1000, ...this.accountIds.keys()) + 1
    this.rtcIds.put(accountId, number)
    this.accountIds.set(number, accountId)
    return number
  }

  accountIdOf(number: number): string | undefined {
    return this.accountIds.get(number)
  }
}

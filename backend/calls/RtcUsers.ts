/*
 * Keeps each account's number in the store and a reverse map in memory, which the constructor
 * rebuilds so that both directions work after a restart.
 */
import type { Collection, Store } from '../Store'

/** The voice service knows people by numbers, the same in all channels. */
export class RtcUsers {
  private readonly numbers: Collection<number>
  private readonly accountIds = new Map<number, string>()

  constructor(store: Store) {
    this.numbers = store.collection('calls.users')
    for (const [accountId, number] of this.numbers.entries()) this.accountIds.set(number, accountId)
  }

  numberOf(accountId: string): number {
    const known = this.numbers.get(accountId)
    if (known) return known
    // The first account gets 1001; if the highest number is 1005, the next is 1006.
    const number = Math.max(1000, ...this.accountIds.keys()) + 1
    this.numbers.put(accountId, number)
    this.accountIds.set(number, accountId)
    return number
  }

  accountOf(number: number): string | undefined {
    return this.accountIds.get(number)
  }
}

import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import type { Endpoint } from '../core/api/endpoint'
import { locator } from '../core/ServiceLocator'
import {
  getInvitationCode,
  getInvitationConfig,
  getInvitationStat,
  type InvitationCodeRes,
  type InvitationConfigModel,
  type InvitationStatRes,
} from '../model/referral/referralCalls'
import { storedReferrals } from './storedReferrals'

export interface CumulativeCreditsModel {
  /** So many friends have to join. */
  count: number
  credits: number
  /** From 0 to 1, counted from the milestone before; 1 when it is reached. */
  progress: number
}

/** What the referral centre knows. It is registered while the centre is open. */
export class InvitationCenterLogic {
  config: InvitationConfigModel | undefined = storedReferrals.config.read()
  code: InvitationCodeRes | undefined = storedReferrals.code.read()
  stat: InvitationStatRes | undefined = storedReferrals.stat.read()

  constructor() {
    makeAutoObservable(this, { config: observableRef, code: observableRef, stat: observableRef })
  }

  /** In the order in which they are reached. */
  get milestones(): CumulativeCreditsModel[] {
    const total = this.stat?.total_invitee_count ?? 0
    let previous = 0
    return Object.entries(this.config?.cumulative_credits ?? {})
      .map(([count, credits]) => ({ count: toInteger(count), credits: toInteger(credits) }))
      .sort((one, other) => one.count - other.count)
      .map(({ count, credits }) => {
        const progress = total >= count ? 1 : Math.max(0, (total - previous) / (count - previous))
        previous = count
        return { count, credits, progress: total > 0 ? progress : 0 }
      })
  }

  async requestInvitationData(): Promise<void> {
    await Promise.all([
      this.load('config', getInvitationConfig),
      this.load('code', getInvitationCode),
      this.load('stat', getInvitationStat),
    ])
  }

  /** A friend's code has just been redeemed. The totals come with the next answer of the back end. */
  updateReferralRewardState(): void {
    if (this.stat) this.stat = { ...this.stat, status: 'claimed' }
  }

  /** Each block shows its answer as soon as it comes. Without one, what the phone knows stays. */
  private async load<Kind extends 'config' | 'code' | 'stat'>(
    kind: Kind,
    call: Endpoint<Record<string, never>, NonNullable<this[Kind]>>,
  ): Promise<void> {
    const { data } = await ask(call, {})
    // The centre may have been closed, and somebody else be about to sign in.
    if (!data || locator.maybeFind(InvitationCenterLogic) !== this) return
    runInAction(() => {
      this[kind] = data as this[Kind]
    })
    storedReferrals[kind].write(data as never)
  }
}

/** A milestone that can't be read counts as 0. */
function toInteger(value: unknown): number {
  if (typeof value === 'number') return Math.trunc(value)
  return typeof value === 'string' && /^\s*[+-]?\d+\s*$/.test(value) ? Number(value) : 0
}

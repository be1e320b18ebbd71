import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import type { Endpoint } from '../core/api/endpoint'
import { locator } from '../core/ServiceLocator'
import {
  getInvitationConfig,
  getOwnInvitationCode,
  getReferralStats,
  type InvitationCodeRes,
  type InvitationConfigModel,
  type InvitationStatRes,
} from '../model/referral/referralEndpoints'
import { storedReferralData } from './storedReferralData'

export interface CumulativeCreditsModel {
  /** Number of friends who have to join. */
  count: number
  credits: number
  /** From 0 to 1, starting at the previous milestone. */
  progress: number
}

/** Data of the referral page. Registered in the service locator while the page is open. */
export class InvitationCenterLogic {
  config: InvitationConfigModel | undefined = storedReferralData.config.read()
  code: InvitationCodeRes | undefined = storedReferralData.code.read()
  stat: InvitationStatRes | undefined = storedReferralData.stat.read()

  constructor() {
    makeAutoObservable(this, { config: observableRef, code: observableRef, stat: observableRef })
  }

  /** Sorted by the number of friends. */
  get milestones(): CumulativeCreditsModel[] {
    const total = this.stat?.total_invitee_count ?? 0
    let previousCount = 0
    return Object.entries(this.config?.cumulative_credits ?? {})
      .map(([count, credits]) => ({ count: toInteger(count), credits: toInteger(credits) }))
      .sort((a, b) => a.count - b.count)
      .map(({ count, credits }) => {
        const progress = total >= count ? 1 : Math.max(0, (total - previousCount) / (count - previousCount))
        previousCount = count
        return { count, credits, progress: total > 0 ? progress : 0 }
      })
  }

  async requestInvitationData(): Promise<void> {
    await Promise.all([
      this.load('config', getInvitationConfig),
      this.load('code', getOwnInvitationCode),
      this.load('stat', getReferralStats),
    ])
  }

  /** Marks the reward for a friend's code as claimed. The totals only change with the back end's next response. */
  updateReferralRewardState(): void {
    if (this.stat) this.stat = { ...this.stat, status: 'claimed' }
  }

  /** Updates one part of the page as soon as its response arrives. Keeps the cached data if the request fails. */
  private async load<Kind extends 'config' | 'code' | 'stat'>(
    kind: Kind,
    endpoint: Endpoint<Record<string, never>, NonNullable<this[Kind]>>,
  ): Promise<void> {
    const { data } = await ask(endpoint, {})
    // Discards the data if the page was closed, because another user may be signing in.
    if (!data || locator.maybeFind(InvitationCenterLogic) !== this) return
    runInAction(() => {
      this[kind] = data as this[Kind]
    })
    storedReferralData[kind].write(data as never)
  }
}

/** 0 if the value is invalid. */
function toInteger(value: unknown): number {
  if (typeof value === 'number') return Math.trunc(value)
  return typeof value === 'string' && /^\s*[+-]?\d+\s*$/.test(value) ? Number(value) : 0
}

/*
 * Registers the signed-in endpoints for invitation codes: limits and credits, a user's own code,
 * redeeming a friend's code, and what was earned. The handlers share one `Referrals` object and
 * translate its results into the field names of the API. Redeeming is the one request here that
 * also notifies another user, the owner of the code.
 */
import { randomUUID } from 'node:crypto'
import {
  getInvitationConfig,
  getInvitedFriends,
  getOwnInvitationCode,
  getReferralStats,
  getRewardedCountries,
  redeemInvitationCode,
} from '../../src/model/referral/referralEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { translateAppText } from '../push/translateAppText'
import { serve } from '../serve'
import { bonusByFriendCount, creditsByReferralLevel, maxInvitedFriends, Referrals } from './Referrals'

/** Countries in which invitations earn credits. All others only have plans. */
const eligibleCountries = ['AU', 'CA', 'DE', 'ES', 'FR', 'GB', 'IT', 'JP', 'KR', 'NL', 'SG', 'US']

export function referralRoutes(backend: Backend): void {
  const { accounts, push } = backend
  const referrals = new Referrals(backend.store, accounts, backend.credits)

  // Has to run after `redeem`, because it takes the amount from the first entry of `rewardsOf`,
  // where the newest reward comes first. Without any reward, the message says 0 credits.
  const notifyInviter = (userId: string, friendName: string) => {
    const language = push.languageOf(userId) ?? 'en'
    const [newestReward] = referrals.rewardsOf(userId)
    const credits = newestReward?.credits ?? 0
    // Not awaited, so the friend's response doesn't wait for the push message.
    void push.send(userId, {
      messageId: randomUUID(),
      data: { type: 'invitation_reward' },
      notification: {
        title: translateAppText(language, 'referralRewardFromAFriend'),
        body: translateAppText(language, 'youEarnedXxCreditsByInvitingXxx', credits, friendName),
      },
    })
  }

  serve(backend, getInvitationConfig, () => ({
    cumulative_credits: bonusByFriendCount,
    max_invitee_count: maxInvitedFriends,
    l1_credits: creditsByReferralLevel[1],
    l2_credits: creditsByReferralLevel[2],
    invitee_credits: creditsByReferralLevel[1],
    default_group_join: false,
  }))

  serve(backend, getOwnInvitationCode, (_, { id }) => ({
    code: referrals.codeOf(id),
    max_invitee_count: maxInvitedFriends,
    maximum_activated: referrals.invitedFriendCount(id) >= maxInvitedFriends,
  }))

  serve(backend, getReferralStats, (_, { id }) => {
    // The count covers direct friends, but the sum includes second-level rewards, too. With 50 and
    // 100 for two friends and 10 for a friend's friend, the count is 2 and the sum 160.
    const { status, lastDay } = referrals.redemptionStatusOf(id)
    return {
      total_invitee_count: referrals.invitedFriendCount(id),
      total_credits_sum: referrals.rewardsOf(id).reduce((sum, { credits }) => sum + credits, 0),
      status,
      last_claim_at: lastDay,
    }
  })

  serve(backend, redeemInvitationCode, ({ code }, { id, username }) => {
    const owner = referrals.ownerOf(code)
    // An unknown code is an error, whereas a refused redemption, such as of one's own code, is a
    // normal response with `success: false` and 0 credits.
    if (!owner) throw new HttpError(404, 'This invitation code doesn’t exist. Please check it and try again.')
    const success = referrals.redeem(id, owner)
    if (success) notifyInviter(owner, username)
    return { success, l1_credits: success ? creditsByReferralLevel[1] : 0 }
  })

  serve(backend, getInvitedFriends, ({ size, page }, { id }) => {
    const rewards = referrals.rewardsOf(id)
    // Pages start at 1: with a size of 10, page 2 has offset 10. A page past the end is empty.
    const offset = (Number(page) - 1) * Number(size)
    return {
      total: rewards.length,
      items: rewards.slice(offset, offset + Number(size)).map(({ friendId, earnedAt, layer, credits }) => ({
        id: friendId,
        inviter_id: id,
        invitee_id: friendId,
        invitation_code_id: id,
        invitation_code_str: referrals.codeOf(id),
        invitee_auth_info: accounts.byId(friendId)?.username ?? '—',
        layer,
        credits_gifted: credits,
        created_at: earnedAt,
        updated_at: earnedAt,
      })),
    }
  })

  serve(backend, getRewardedCountries, () => eligibleCountries)
}

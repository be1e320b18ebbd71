import {
  getDevelopedCountries,
  getInvitationCode,
  getInvitationConfig,
  getInvitationLog,
  getInvitationStat,
  redeemInvitationCode,
} from '../../src/model/referral/referralCalls'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { serve } from '../serve'
import { creditsAtCount, creditsOfLayer, mostFriends, Referrals } from './Referrals'

/** Where inviting friends earns credits; other countries have plans only. */
const countries = ['AU', 'CA', 'DE', 'ES', 'FR', 'GB', 'IT', 'JP', 'KR', 'NL', 'SG', 'US']

/** A person's invitation code, who came by it, and the code of a friend. */
export function referralRoutes(backend: Backend): void {
  const { accounts } = backend
  const referrals = new Referrals(backend.store, accounts, backend.credits)

  serve(backend, getInvitationConfig, () => ({
    cumulative_credits: creditsAtCount,
    max_invitee_count: mostFriends,
    l1_credits: creditsOfLayer[1],
    l2_credits: creditsOfLayer[2],
    invitee_credits: creditsOfLayer[1],
    default_group_join: false,
  }))

  serve(backend, getInvitationCode, (_, { id }) => ({
    code: referrals.codeOf(id),
    max_invitee_count: mostFriends,
    maximum_activated: referrals.friendCount(id) >= mostFriends,
  }))

  serve(backend, getInvitationStat, (_, { id }) => {
    const { status, lastDay } = referrals.claimOf(id)
    return {
      total_invitee_count: referrals.friendCount(id),
      total_credits_sum: referrals.rewardsOf(id).reduce((sum, { credits }) => sum + credits, 0),
      status,
      last_claim_at: lastDay,
    }
  })

  serve(backend, redeemInvitationCode, ({ code }, { id }) => {
    const owner = referrals.ownerOf(code)
    if (!owner) throw new Refusal(404, 'Nobody has this invitation code.')
    const success = referrals.redeem(id, owner)
    return { success, l1_credits: success ? creditsOfLayer[1] : 0 }
  })

  serve(backend, getInvitationLog, ({ size, page }, { id }) => {
    const rewards = referrals.rewardsOf(id)
    const first = (Number(page) - 1) * Number(size)
    return {
      total: rewards.length,
      items: rewards.slice(first, first + Number(size)).map(({ friendId, at, layer, credits }) => ({
        id: friendId,
        inviter_id: id,
        invitee_id: friendId,
        invitation_code_id: id,
        invitation_code_str: referrals.codeOf(id),
        invitee_auth_info: accounts.byId(friendId)!.username,
        layer,
        credits_gifted: credits,
        created_at: at,
        updated_at: at,
      })),
    }
  })

  serve(backend, getDevelopedCountries, () => countries)
}

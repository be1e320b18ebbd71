import { endpoint } from '../../core/api/endpoint'
import {
  type Decoded,
  flag,
  integer,
  listOf,
  object,
  recordOf,
  required,
  strictly,
  text,
  withDefault,
} from '../../core/json/Codec'

/** Rewards for inviting friends. */
export const InvitationConfigModel = strictly(
  recordOf({
    /** Maps the number of friends who joined to a bonus. Values are numbers or numeric strings. */
    cumulative_credits: object,
    max_invitee_count: integer,
    /** Per friend. */
    l1_credits: integer,
    l2_credits: integer,
    invitee_credits: integer,
    default_group_join: flag,
  }),
)
export type InvitationConfigModel = Decoded<typeof InvitationConfigModel>

export const getInvitationConfig = endpoint('GET', '/api/invitation/config', {}, InvitationConfigModel)

/** The user's own invitation code. */
export const InvitationCodeRes = strictly(
  recordOf({ code: text, max_invitee_count: integer, maximum_activated: flag }),
)
export type InvitationCodeRes = Decoded<typeof InvitationCodeRes>

export const getOwnInvitationCode = endpoint('POST', '/api/invitation/code', {}, InvitationCodeRes)

/** Results of the user's invitations so far, and whether the user can still redeem a friend's code. */
export const InvitationStatRes = strictly(
  recordOf({
    total_invitee_count: withDefault(0, integer),
    total_credits_sum: withDefault(0, integer),
    /** "claimable", "claimed" or "overdue" */
    status: withDefault('', text),
    /** Displayed as is. */
    last_claim_at: withDefault('', text),
  }),
)
export type InvitationStatRes = Decoded<typeof InvitationStatRes>

export const getReferralStats = endpoint('GET', '/api/invitation/stat', {}, InvitationStatRes)

/** Redeems a friend's code. `l1_credits` is the user's reward. */
export const redeemInvitationCode = endpoint(
  'POST',
  '/api/invitation/code/:code/redeem',
  { code: text },
  strictly(recordOf({ success: flag, l1_credits: integer })),
)

export const InvitationModel = recordOf({
  id: withDefault('', text),
  inviter_id: text,
  invitee_id: text,
  invitation_code_id: text,
  invitation_code_str: text,
  /** Name of the friend, as displayed. */
  invitee_auth_info: withDefault('', text),
  layer: withDefault(0, integer),
  credits_gifted: withDefault(0, integer),
  /** ISO */
  created_at: withDefault('', text),
  updated_at: text,
})
export type InvitationModel = Decoded<typeof InvitationModel>

/** Friends who joined with the user's code, newest first. The first page is 1. */
export const getInvitedFriends = endpoint(
  'GET',
  '/api/invitation/log',
  { size: text, page: text },
  recordOf({ items: required(strictly(listOf(InvitationModel))), total: withDefault(0, integer) }),
)

/** Codes of the countries whose users earn credits by inviting friends, in the format of the app store. */
export const getRewardedCountries = endpoint('GET', '/api/countries/developed', {}, strictly(listOf(text)))

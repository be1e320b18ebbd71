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

/** What inviting friends brings. */
export const InvitationConfigModel = strictly(
  recordOf({
    /** By the number of friends who have joined, as a text; numbers or numeric texts. */
    cumulative_credits: object,
    max_invitee_count: integer,
    /** For each friend. */
    l1_credits: integer,
    l2_credits: integer,
    invitee_credits: integer,
    default_group_join: flag,
  }),
)
export type InvitationConfigModel = Decoded<typeof InvitationConfigModel>

export const getInvitationConfig = endpoint('GET', '/api/invitation/config', {}, InvitationConfigModel)

/** The code that the user hands to friends. */
export const InvitationCodeRes = strictly(
  recordOf({ code: text, max_invitee_count: integer, maximum_activated: flag }),
)
export type InvitationCodeRes = Decoded<typeof InvitationCodeRes>

export const getInvitationCode = endpoint('POST', '/api/invitation/code', {}, InvitationCodeRes)

/** What the user's invitations have brought so far, and whether a friend's code may still be redeemed. */
export const InvitationStatRes = strictly(
  recordOf({
    total_invitee_count: withDefault(0, integer),
    total_credits_sum: withDefault(0, integer),
    /** "claimable", "claimed" or "overdue" */
    status: withDefault('', text),
    /** Shown as it is. */
    last_claim_at: withDefault('', text),
  }),
)
export type InvitationStatRes = Decoded<typeof InvitationStatRes>

export const getInvitationStat = endpoint('GET', '/api/invitation/stat', {}, InvitationStatRes)

/** Takes a friend's code; `l1_credits` is what the user gets for it. */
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
  /** The friend, as the user knows them. */
  invitee_auth_info: withDefault('', text),
  layer: withDefault(0, integer),
  credits_gifted: withDefault(0, integer),
  /** ISO */
  created_at: withDefault('', text),
  updated_at: text,
})
export type InvitationModel = Decoded<typeof InvitationModel>

/** Those who joined with the user's code, newest first. Pages begin with 1. */
export const getInvitationLog = endpoint(
  'GET',
  '/api/invitation/log',
  { size: text, page: text },
  recordOf({ items: required(strictly(listOf(InvitationModel))), total: withDefault(0, integer) }),
)

/** Where friends may be invited for credits: the codes of the countries, as the app's store writes them. */
export const getDevelopedCountries = endpoint('GET', '/api/countries/developed', {}, strictly(listOf(text)))

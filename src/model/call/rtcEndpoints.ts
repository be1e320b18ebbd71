import { endpoint, repeatableEndpoint } from '../../core/api/endpoint'
import {
  type Codec,
  integer,
  listOf,
  number,
  recordOf,
  required,
  strictly,
  text,
} from '../../core/json/Codec'
import { groupId, imGroupId } from '../group/ids'

/** The voice service identifies users by numbers, which the back end sends as strings. */
const rtcUserId: Codec<number> = {
  read: (value) => (typeof value === 'string' && /^\d{1,10}$/.test(value) ? Number(value) : undefined),
}

/** A call's channel id is the back end's id of the group. */
const channelParams = { channel_id: groupId }

/** Returns a token to join the group's call, whether or not one is in progress. */
export const getCallToken = endpoint(
  'GET',
  '/api/agora/generate_rtc_user_token/:group_id',
  { group_id: imGroupId },
  strictly(
    recordOf({ token: required(text), channel_id: required(groupId), rtc_user_id: required(rtcUserId) }),
  ),
)

export const CallOperation = { created: 101, cancelled: 102, joined: 103, left: 104 } as const

/** Reports to the back end that the user started, cancelled, joined or left a call. */
export const logCallOperation = endpoint('POST', '/api/rtc/rtc_operation_log', {
  ...channelParams,
  rtc_user_id: text,
  operation_type: integer,
})

/** Adds the assistant to the call. */
export const addAssistantToCall = repeatableEndpoint('POST', '/api/rtc/invite_zorvi', channelParams)

/** Starts live captions for everyone in the call. */
export const startTranscription = repeatableEndpoint(
  'POST',
  '/api/rtc/start_real_time_stt_zorvi',
  channelParams,
)
export const stopTranscription = repeatableEndpoint(
  'POST',
  '/api/rtc/stop_real_time_stt_zorvi',
  channelParams,
)

/** Fields can be missing if the back end doesn't know everything about a user. */
const ChannelMember = recordOf({ user_id: text, username: text, avatar_url: text, rtc_user_id: text })

const ChannelStatusModel = recordOf({
  status: text,
  message: text,
  timestamp: text,
  members: listOf(ChannelMember),
  is_member: number,
  member_count: number,
})

/** The current participants of a group's call, including the assistant. */
export const getChannelStatus = endpoint(
  'POST',
  '/api/rtc/channel_status/:channel_id',
  channelParams,
  strictly(ChannelStatusModel),
)

/** `status` is 200 if the user exists. */
const RtcGroupPersonDataModel = recordOf({
  status: required(integer),
  message: text,
  user: required(recordOf({ id: text, username: text, avatar_url: text })),
})

/** Looks up a user by their number in the voice service. */
export const getUserByRtcId = endpoint(
  'POST',
  '/api/rtc/get_user_info/:rtc_user_id',
  { rtc_user_id: text },
  strictly(RtcGroupPersonDataModel),
)

import { endpoint, idempotentEndpoint } from '../../core/api/endpoint'
import { type Codec, integer, listOf, real, recordOf, required, strictly, text } from '../../core/json/Codec'
import { groupId, imGroupId } from '../group/ids'

/** The voice service numbers people; the back end writes the numbers as text. */
const rtcUserId: Codec<number> = {
  read: (value) => (typeof value === 'string' && /^\d{1,10}$/.test(value) ? Number(value) : undefined),
}

/** A call's channel goes by the back end's id of the group. */
const channelParams = { channel_id: groupId }

/** The way into a group's call, whether one is going on or not. */
export const generateRtcUserToken = endpoint(
  'GET',
  '/api/agora/generate_rtc_user_token/:group_id',
  { group_id: imGroupId },
  strictly(
    recordOf({ token: required(text), channel_id: required(groupId), rtc_user_id: required(rtcUserId) }),
  ),
)

export const RtcOperation = { created: 101, cancelled: 102, joined: 103, left: 104 } as const

/** The back end keeps book of what happens in a call. */
export const logRtcOperation = endpoint('POST', '/api/rtc/rtc_operation_log', {
  ...channelParams,
  rtc_user_id: text,
  operation_type: integer,
})

/** Brings the assistant into the call. */
export const inviteZorvi = idempotentEndpoint('POST', '/api/rtc/invite_zorvi', channelParams)

/** From now on everybody in the call is told what is said. */
export const startTranscription = idempotentEndpoint(
  'POST',
  '/api/rtc/start_real_time_stt_zorvi',
  channelParams,
)
export const stopTranscription = idempotentEndpoint(
  'POST',
  '/api/rtc/stop_real_time_stt_zorvi',
  channelParams,
)

/** Somebody may be there of whom the back end doesn't know everything. */
const ChannelMember = recordOf({ user_id: text, username: text, avatar_url: text, rtc_user_id: text })

const ChannelStatusModel = recordOf({
  status: text,
  message: text,
  timestamp: text,
  members: listOf(ChannelMember),
  is_member: real,
  member_count: real,
})

/** Who is in a group's call now, the assistant included. */
export const getChannelStatus = endpoint(
  'POST',
  '/api/rtc/channel_status/:channel_id',
  channelParams,
  strictly(ChannelStatusModel),
)

/** `status` is 200 when there is somebody. */
const RtcGroupPersonDataModel = recordOf({
  status: required(integer),
  message: text,
  user: required(recordOf({ id: text, username: text, avatar_url: text })),
})

/** Who that is whom the voice service knows by a number. */
export const getRtcUser = endpoint(
  'POST',
  '/api/rtc/get_user_info/:rtc_user_id',
  { rtc_user_id: text },
  strictly(RtcGroupPersonDataModel),
)

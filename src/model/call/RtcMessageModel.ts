import {
  type Decoded,
  integer,
  listOf,
  object,
  parseJsonObject,
  recordOf,
  strictly,
  text,
} from '../../core/json/Codec'
import { limitJsonSize } from '../../core/json/limitJsonSize'
import type { ImMessage } from '../../platform/im/ImClient'
import { groupId, imGroupId } from '../group/ids'

/** What the members of a call tell the group through the messaging service. Only who is online hears it. */
export const RtcSignal = { invite: 'rtc_group_invite', cancel: 'rtc_group_cancel' } as const

/** The call that a signal is about, and who sends it. */
export const RtcMessageModel = recordOf({
  token: text,
  channelId: groupId,
  avatarUrl: text,
  userName: text,
  groupId: imGroupId,
  userId: text,
  groupName: text,
  thirdId: imGroupId,
  /** The ids of those whom an invitation rings. */
  targets: listOf(text),
})
export type RtcMessageModel = Decoded<typeof RtcMessageModel>

const RtcAllMessageModel = strictly(
  recordOf({
    third_chat_group_id: imGroupId,
    sender_user: object,
    content: text,
    content_type: integer,
    message_type: integer,
    attachments: listOf(object),
    rtc: RtcMessageModel,
  }),
)

/** Undefined for every message that is no signal, and for one that speaks of another group than it was sent to. */
export function parseRtcSignal({ body, conversationId }: ImMessage): RtcMessageModel | undefined {
  const rtc = RtcAllMessageModel.read(limitJsonSize(parseJsonObject(body.params.app_customexts)))?.rtc
  return rtc?.thirdId === conversationId ? rtc : undefined
}

export function serializeRtcSignal(rtc: RtcMessageModel, imUserId: string): Record<string, string> {
  const { thirdId } = rtc
  const message = {
    third_chat_group_id: thirdId,
    sender_user: { id: imUserId },
    content: '',
    content_type: 4,
    message_type: 1,
    attachments: [],
    rtc: { token: '', ...rtc },
  }
  return { app_customexts: JSON.stringify(RtcAllMessageModel.write!(message as never)) }
}

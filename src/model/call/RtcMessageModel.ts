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
import { sanitizeJson } from '../../core/json/sanitizeJson'
import type { ImMessage } from '../../platform/im/ImClient'
import { groupId, imGroupId } from '../group/ids'

/** Signals that a caller sends to the group through the messaging service. Only members who are online receive them. */
export const CallSignal = { invite: 'rtc_group_invite', cancel: 'rtc_group_cancel' } as const

/** The call that a signal refers to, and its sender. */
export const RtcMessageModel = recordOf({
  token: text,
  channelId: groupId,
  avatarUrl: text,
  userName: text,
  groupId: imGroupId,
  userId: text,
  groupName: text,
  thirdId: imGroupId,
  /** Ids of the users whose phones should ring. */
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

/**
 * Reads the call from a signal. Undefined for other messages, and for signals that refer to a different group than the
 * one they were sent to.
 */
export function parseCallSignal({ body, conversationId }: ImMessage): RtcMessageModel | undefined {
  const rtc = RtcAllMessageModel.read(sanitizeJson(parseJsonObject(body.params.app_customexts)))?.rtc
  return rtc?.thirdId === conversationId ? rtc : undefined
}

export function serializeCallSignal(rtc: RtcMessageModel, imUserId: string): Record<string, string> {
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

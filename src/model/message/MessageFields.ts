import {
  type Codec,
  coercedText,
  type Decoded,
  flag,
  integer,
  isObject,
  listOf,
  number,
  object,
  readOnly,
  recordOf,
  text,
} from '../../core/json/Codec'
import { GameAigcGeneratedModel } from '../game/GameAigcGeneratedModel'
import { GameCardInfo } from '../game/GameCardInfo'
import { PresetReplies } from '../game/GameMessageModel'
import { GroupChatTaskItemModel } from '../task/GroupChatTaskItemModel'
import { GroupChatAttachmentsModel } from './GroupChatAttachmentsModel'
import { GroupChatMentionUserModel } from './GroupChatMentionUserModel'
import { GroupChatPlayloadModel } from './GroupChatPlayloadModel'
import { GroupTranslationModel } from './GroupTranslationModel'
import { VoiceBean } from './VoiceBean'
import { Votes } from './Vote'

/** A number or numeric string. Anything else reads as 0. */
const credits: Codec<number> = { read: (value) => Math.trunc(Number(value)) || 0 }

/** Reads an empty object as undefined. */
const Voice: Codec<VoiceBean> = {
  read: (value) => (Object.keys(object.read(value) ?? {}).length ? VoiceBean.read(value) : undefined),
}

/** A quoted message. Drops the message that it quotes in turn, because that is never shown. */
const Parent: Codec<object> = {
  read: (value) => MessageFields.read(isObject(value) ? { ...value, parent: undefined } : value),
  write: (fields) => MessageFields.write!(fields),
}

const messageRecord = recordOf({
  attachments: listOf(GroupChatAttachmentsModel),
  mention_users: listOf(GroupChatMentionUserModel),
  votes: Votes,
  /** Text as sent. For the assistant's results, a `GroupCreateMessageModel` as a JSON string. */
  content: coercedText,
  create_join_type: integer,
  /** One of `GroupChatMessageContentType`. */
  content_type: integer,
  /** Without an offset, the time is in `timezone`, or else in the device's time zone. */
  created_at: text,
  /** The back end's id of the group. */
  group_id: text,
  /** The back end's id of the message. */
  id: text,
  lang: text,
  output_params: GameAigcGeneratedModel,
  version: text,
  message_index: integer,
  /** One of `GroupChatMessageType`. */
  message_type: integer,
  notification_type: text,
  /** 0 while an answer is streaming, 1 when it is complete. Missing if it wasn't streamed. */
  streaming_type: integer,
  /** Older messages have this instead of `mention_users`. */
  mention_user: GroupChatMentionUserModel,
  sender_user: GroupChatMentionUserModel,
  task_item: GroupChatTaskItemModel,
  third_message_id: text,
  parent: Parent,
  /** One of `GroupAssistantActionType`. */
  assistant_action_type: integer,
  /** The messaging service's id of the group. */
  third_chat_group_id: text,
  /** When the sender's device created the message, in ms. Unique per sender, to match a sent message with its ack. */
  messageCreateTime: coercedText,
  /** `callSpeechInputType` if the text was spoken in a call. */
  inputType: integer,
  payload: GroupChatPlayloadModel,
  persona_info: recordOf({ is_locked: flag, persona_id: text }),
  /** The sender is typing. In games, this is the character `npc_name`. */
  loading: flag,
  npc_name: text,
  credits_needed: credits,
  translation: readOnly(GroupTranslationModel),
  /** Signals that the assistant has started (1) or finished (2) working on the message `start_message_id`. */
  loading_status: readOnly(integer),
  start_message_id: readOnly(text),
  timezone: readOnly(text),
  /** Time that the assistant needed. */
  time: readOnly(number),
  /** Shared by the start and end messages of a template task. */
  task_id: readOnly(text),
  executor_id: readOnly(text),
  game_info: readOnly(GameCardInfo),
  voice: readOnly(Voice),
  sender_npc: readOnly(recordOf({ id: text, name: text, avatar: text })),
  style: readOnly(object),
  game_event_dict: readOnly(recordOf({ event_key: text })),
  preset_replies: readOnly(PresetReplies),
})

/** The fields of a message, named as in its JSON. */
export type MessageFields = Omit<Decoded<typeof messageRecord>, 'parent'> & { parent?: MessageFields }

export const MessageFields: Codec<MessageFields> = {
  ...messageRecord,
  read(value) {
    const fields = messageRecord.read(value) as MessageFields | undefined
    const isStreaming = fields?.streaming_type === 0
    if (isStreaming && typeof (value as MessageFields).content === 'string') {
      // Removes the assistant's markup. In all other messages, 「 and 」 are quotation marks.
      fields.content = fields.content!.replace(/^\s*「.*?」/, '').trimStart()
    }
    return fields
  },
}

export const messageFieldNames = messageRecord.keys as (keyof MessageFields)[]

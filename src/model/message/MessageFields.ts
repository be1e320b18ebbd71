import {
  type Codec,
  coercedText,
  type Decoded,
  flag,
  integer,
  isObject,
  listOf,
  object,
  readOnly,
  real,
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

/** A number, or what its text says; 0 for anything else. */
const credits: Codec<number> = { read: (value) => Math.trunc(Number(value)) || 0 }

/** An empty object is no voice. */
const Voice: Codec<VoiceBean> = {
  read: (value) => (Object.keys(object.read(value) ?? {}).length ? VoiceBean.read(value) : undefined),
}

/** A quoted message. What that one quotes itself is shown nowhere. */
const Parent: Codec<object> = {
  read: (value) => MessageFields.read(isObject(value) ? { ...value, parent: undefined } : value),
  write: (fields) => MessageFields.write!(fields),
}

const messageRecord = recordOf({
  attachments: listOf(GroupChatAttachmentsModel),
  mention_users: listOf(GroupChatMentionUserModel),
  votes: Votes,
  /** The text as it was sent; of a product, the JSON text of a `GroupCreateMessageModel`. */
  content: coercedText,
  create_join_type: integer,
  /** One of `GroupChatMessageContentType`. */
  content_type: integer,
  /** Without a zone it is in `timezone`, and without that in the phone's. */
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
  /** 0 for an answer that still grows: the assistant's mark-up at its start is not shown. */
  streaming_type: integer,
  /** What older messages have in place of `mention_users`. */
  mention_user: GroupChatMentionUserModel,
  sender_user: GroupChatMentionUserModel,
  task_item: GroupChatTaskItemModel,
  third_message_id: text,
  parent: Parent,
  /** One of `GroupAssistantActionType`. */
  assistant_action_type: integer,
  /** The messaging service's id of the group. */
  third_chat_group_id: text,
  /** When the sender's phone sent it, in milliseconds, as text. It tells own messages apart. */
  messageCreateTime: coercedText,
  /** 1 for a text that was spoken. */
  inputType: integer,
  payload: GroupChatPlayloadModel,
  persona_info: recordOf({ is_locked: flag, persona_id: text }),
  /** The sender, `npc_name` in games, is still composing. */
  loading: flag,
  npc_name: text,
  credits_needed: credits,
  translation: readOnly(GroupTranslationModel),
  /** Of a signal that marks the message `start_message_id`: 1 begins, 2 ends. */
  loading_status: readOnly(integer),
  start_message_id: readOnly(text),
  timezone: readOnly(text),
  /** How long the assistant took. */
  time: readOnly(real),
  /** Common to the two messages that begin and end a template's task. */
  task_id: readOnly(text),
  executor_id: readOnly(text),
  game_info: readOnly(GameCardInfo),
  voice: readOnly(Voice),
  sender_npc: readOnly(recordOf({ id: text, name: text, avatar: text })),
  style: readOnly(object),
  game_event_dict: readOnly(recordOf({ event_key: text })),
  preset_replies: readOnly(PresetReplies),
})

/** What a message says, under the names that it has on its way. */
export type MessageFields = Omit<Decoded<typeof messageRecord>, 'parent'> & { parent?: MessageFields }

export const MessageFields: Codec<MessageFields> = {
  ...messageRecord,
  read(value) {
    const fields = messageRecord.read(value) as MessageFields | undefined
    if (fields?.streaming_type === 0 && typeof (value as MessageFields).content === 'string') {
      // Elsewhere these are quotation marks.
      fields.content = fields.content!.replace(/^\s*「.*?」/, '').trimStart()
    }
    return fields
  },
}

export const messageFieldNames = messageRecord.keys as (keyof MessageFields)[]

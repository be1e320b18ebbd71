import {
  anything,
  type Codec,
  type Decoded,
  flag,
  integer,
  listOf,
  number,
  object,
  recordOf,
  strictly,
  text,
  withDefault,
} from '../../core/json/Codec'
import { GameAigcGeneratedModel } from './GameAigcGeneratedModel'

/** Converts all items to strings. */
const stringList: Codec<string[]> = {
  read: (value) => (Array.isArray(value) ? value.map(String) : undefined),
}

const SenderUser = recordOf({
  id: text,
  username: text,
  avatar_url: text,
  role_code: text,
  usernick: anything,
  email: anything,
  phone: anything,
  authentication: flag,
  auth_code: anything,
})

const GameEventDict = recordOf({
  /** "sound_effect", "game_aigc_generated", "game_transition", "game_finished" or "game_unlocked". */
  event_key: text,
  variables: recordOf({
    group_id: withDefault('', text),
    game_id: withDefault('', text),
    kill_user_id: withDefault('', text),
    players: listOf(recordOf({ user_id: text, role_type: integer })),
  }),
})

const SoundEffectModel = recordOf({
  id: integer,
  title: text,
  audio_preview_url: text,
  distance: withDefault(0, number),
  run_id: text,
  task_id: text,
  params: recordOf({ type: text, scene: text, context: recordOf({ text }) }),
})

/** The chapter of a story that is starting, with its background image or video and its music. */
export const ChapterInfo = recordOf({ chapter_code: text, name: text, background: text, bgm: text })
export type ChapterInfo = Decoded<typeof ChapterInfo>

/** Replies suggested by the narrator. With `is_force`, players can't write their own. */
export const PresetReplies = recordOf({ tabs: stringList, is_force: flag })
export type PresetReplies = Decoded<typeof PresetReplies>

/** The part of a game message that controls the game room, such as events, music and suggested replies. */
export const GameMessageModel = strictly(
  recordOf({
    group_id: text,
    sender_user: SenderUser,
    content: text,
    content_type: integer,
    message_type: integer,
    notification_type: text,
    assistant_action_type: integer,
    game_background_attachment: withDefault('', text),
    game_event_dict: GameEventDict,
    output_params: GameAigcGeneratedModel,
    sound_effect: SoundEffectModel,
    chapter_info: ChapterInfo,
    id: text,
    third_message_id: anything,
    message_index: integer,
    created_at: text,
    message_source_type: integer,
    parent: object,
    preset_replies: PresetReplies,
  }),
)
export type GameMessageModel = Decoded<typeof GameMessageModel>

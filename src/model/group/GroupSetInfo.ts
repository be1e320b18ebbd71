import { JsonFields } from '../../core/json/JsonFields'

/** What a group is set to. */
export interface GroupSetInfo {
  /** The messaging service's id of the group. */
  third_chat_group_id?: string
  name?: string
  is_manually_edited?: boolean
  is_pre_existing_artifact?: boolean
  created_at?: string
  is_deleted?: boolean
  bind_user_id?: string
  /** People may find the group and join it. */
  discoverable?: boolean
  /** The back end's id of the group. */
  id?: string
  third_audio_group_id?: string
  source?: number
  cardinality?: number
  updated_at?: string
  /** 0 the assistant's own group, 10 a game. */
  group_type?: number
  /** Ends the links that invite into the group. */
  share_code?: string
  hashtags?: Hashtag[]
  /** What the assistant is called here. */
  zorvi_nickname?: string
  zorvi_img?: string
}

export interface Hashtag {
  id?: string
  tag?: string
}

export const GroupSetInfo = {
  fromJson(json: unknown): GroupSetInfo {
    const fields = new JsonFields(json)
    return {
      third_chat_group_id: fields.text('third_chat_group_id'),
      name: fields.text('name'),
      is_manually_edited: fields.flag('is_manually_edited'),
      is_pre_existing_artifact: fields.flag('is_pre_existing_artifact'),
      created_at: fields.text('created_at'),
      is_deleted: fields.flag('is_deleted'),
      bind_user_id: fields.text('bind_user_id'),
      discoverable: fields.flag('discoverable'),
      id: fields.text('id'),
      third_audio_group_id: fields.text('third_audio_group_id'),
      source: fields.integer('source'),
      cardinality: fields.integer('cardinality'),
      updated_at: fields.text('updated_at'),
      group_type: fields.integer('group_type'),
      share_code: fields.text('share_code'),
      hashtags: fields.list('hashtags')?.map(Hashtag.fromJson),
      zorvi_nickname: fields.text('zorvi_nickname') ?? fields.text('zorvi_name'),
      zorvi_img: fields.text('zorvi_img'),
    }
  },
}

const Hashtag = {
  fromJson(json: unknown): Hashtag {
    const fields = new JsonFields(json)
    return { id: fields.text('id'), tag: fields.text('tag') }
  },
}

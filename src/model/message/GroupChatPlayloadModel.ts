import {
  type Codec,
  coercedText,
  type Decoded,
  integer,
  listOf,
  object,
  omitWhenMissing,
  parseJson,
  readOnly,
  recordOf,
  text,
} from '../../core/json/Codec'
import { TemplateListItemModel } from '../template/TemplateListItemModel'

export const GroupImageLinkModel = recordOf({ title: text, url: text, width: integer, height: integer })
export type GroupImageLinkModel = Decoded<typeof GroupImageLinkModel>

export const GroupWebLinkModel = recordOf({ title: text, url: text })
export type GroupWebLinkModel = Decoded<typeof GroupWebLinkModel>

/** A task in a notice about an exceeded limit. */
export const GroupTaskItemsModel = recordOf({
  id: text,
  item_index: integer,
  title: text,
  /** How much of the quota the task needs. */
  plan_count: integer,
})
export type GroupTaskItemsModel = Decoded<typeof GroupTaskItemsModel>

export const GroupChatGeneratedResultModel = recordOf({
  uri: text,
  mode: text,
  size: integer,
  width: integer,
  height: integer,
  thumbnail_uri: text,
  fps: integer,
  task_id: text,
  duration: integer,
  resolution: text,
  callback_url: text,
  first_frame: text,
})
export type GroupChatGeneratedResultModel = Decoded<typeof GroupChatGeneratedResultModel>

export const GroupChatGeneratedModel = recordOf({
  result: GroupChatGeneratedResultModel,
  status: text,
  prompt_index: integer,
  prompt_content: text,
})
export type GroupChatGeneratedModel = Decoded<typeof GroupChatGeneratedModel>

/** Images and videos created by a template. */
const GroupChatOutputParamsModel = recordOf({
  generated_images: omitWhenMissing(listOf(GroupChatGeneratedModel)),
  generated_videos: omitWhenMissing(listOf(GroupChatGeneratedModel)),
})
export type GroupChatOutputParamsModel = Decoded<typeof GroupChatOutputParamsModel>

/** Arrives as an object, as a JSON string, or as the first item of a list. Invalid templates read as undefined. */
const Template: Codec<TemplateListItemModel> = {
  read(value) {
    const json = typeof value === 'string' ? parseJson(value) : value
    return TemplateListItemModel.read(Array.isArray(json) ? json[0] : json)
  },
  write: (template) => template.toJson(),
}

/** Reads an empty list as undefined. */
const Images: Codec<GroupImageLinkModel[]> = {
  ...listOf(GroupImageLinkModel),
  read(value) {
    const links = listOf(GroupImageLinkModel).read(value)
    return links?.length ? links : undefined
  },
}

/** Additional content of a message, such as links, a template, or something shared or created. */
export const GroupChatPlayloadModel = recordOf({
  task_item_id: text,
  task_item_index: integer,
  title: text,
  content: text,
  shareUrl: text,
  /** The conversation in which the shared content was created. */
  shareUniqueId: text,
  shareSumary: text,
  imgs_url: Images,
  output_params: GroupChatOutputParamsModel,
  template_name: text,
  template_id: text,
  template_dict: Template,
  id: coercedText,
  user_id: coercedText,
  input_params: object,
  extra_params: object,
  task_id: coercedText,
  status: coercedText,
  created_at: coercedText,
  updated_at: coercedText,
  /** "tencent_game_message" marks game messages with suggested replies. */
  event_key: text,
  /** The message that announced the result. */
  start_message_id: readOnly(text),
  web_links: readOnly(listOf(GroupWebLinkModel)),
  image_links: readOnly(listOf(GroupImageLinkModel)),
  task_items: readOnly(listOf(GroupTaskItemsModel)),
})
export type GroupChatPlayloadModel = Decoded<typeof GroupChatPlayloadModel>

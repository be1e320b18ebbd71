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

/** A task that a notice about a limit lists. */
export const GroupTaskItemsModel = recordOf({
  id: text,
  item_index: integer,
  title: text,
  /** What the task would use of the quota. */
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

/** What a template has made. */
const GroupChatOutputParamsModel = recordOf({
  generated_images: omitWhenMissing(listOf(GroupChatGeneratedModel)),
  generated_videos: omitWhenMissing(listOf(GroupChatGeneratedModel)),
})
export type GroupChatOutputParamsModel = Decoded<typeof GroupChatOutputParamsModel>

/** Arrives as an object, as its JSON text, or first in a list. One that can't be read is as good as none. */
const Template: Codec<TemplateListItemModel> = {
  read(value) {
    const json = typeof value === 'string' ? parseJson(value) : value
    return TemplateListItemModel.read(Array.isArray(json) ? json[0] : json)
  },
  write: (template) => template.toJson(),
}

/** An empty list counts as none. */
const Images: Codec<GroupImageLinkModel[]> = {
  ...listOf(GroupImageLinkModel),
  read(value) {
    const links = listOf(GroupImageLinkModel).read(value)
    return links?.length ? links : undefined
  },
}

/** What a message has besides its text: links, a template, something shared or made. */
export const GroupChatPlayloadModel = recordOf({
  task_item_id: text,
  task_item_index: integer,
  title: text,
  content: text,
  shareUrl: text,
  /** The conversation in which the assistant made what is shared. */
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
  /** "tencent_game_message" marks a game message that has suggestions for a reply. */
  event_key: text,
  /** The message that told of the beginning of what is ready now. */
  start_message_id: readOnly(text),
  web_links: readOnly(listOf(GroupWebLinkModel)),
  image_links: readOnly(listOf(GroupImageLinkModel)),
  task_items: readOnly(listOf(GroupTaskItemsModel)),
})
export type GroupChatPlayloadModel = Decoded<typeof GroupChatPlayloadModel>

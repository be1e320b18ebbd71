/*
 * Collects what can be viewed in a message into one list of media items. Three finders look in
 * different places: the attachments, the output of a game and the results of a template. Each
 * returns an empty list when it has nothing to show, and `mediaOf` joins their finds and fills in
 * the remaining fields.
 */
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import { getFileType } from '../../model/message/GroupChatAttachmentsModel'
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import { productIn } from '../../model/product/GroupCreateMessageModel'
import type { MediaItem } from '../../model/product/MediaItem'

/** The pictures and films of a message, in the order in which it shows them. */
export function mediaOf(message: GroupChatMessageModel, isGameRoom: boolean): MediaItem[] {
  // Marks the items of a finished template, not those of a shared one, although both go through
  // `madeByTemplate`.
  const isTemplate = message.assistant_action_type === GroupAssistantActionType.templateEnd
  const isShared = message.content_type === GroupChatMessageContentType.shareTemplate
  // What the template made comes first. In a game room the attachments are not looked at.
  const media = [
    ...(isTemplate || isShared ? madeByTemplate(message) : []),
    ...(isGameRoom ? madeForGame(message) : attached(message)),
  ]
  // The item is spread last, so its own values win: a film with a cover keeps it and gets
  // thumbnail '' and size 0. A field set to undefined would wipe out its default.
  return media.map((item) => ({ cover: '', thumbnail: '', size: 0, isTemplate, id: message.id, ...item }))
}

type Found = Pick<MediaItem, 'url' | 'type'> & Partial<MediaItem>

function attached({ attachments = [], rawContent = '' }: GroupChatMessageModel): Found[] {
  return attachments.flatMap((attachment): Found[] => {
    const { attachment_url: url, attachment_thumbail_url: thumbnail = '', size } = attachment
    const type = getFileType(attachment, rawContent)
    // Attachments without an address and files of other types drop out, so positions here don't
    // match those in `attachments`.
    if (!url || (type !== 'image' && type !== 'video')) return []
    // The cover comes from the message and not from the attachment, so several films in one
    // message share it.
    if (type === 'video') return [{ url, type, cover: productIn(rawContent)?.dimensions?.first_frame ?? '' }]
    return [{ url, type, thumbnail, size: typeof size === 'number' ? size : 0 }]
  })
}

function madeForGame({ message_type, notification_type, output_params }: GroupChatMessageModel): Found[] {
  const { uri: url, type, thumbnail_uri: thumbnail = '', first_frame: cover = '', size } = output_params ?? {}
  const isMedium =
    message_type === GroupChatMessageType.system && notification_type === 'game_aigc_generated' && url
  if (!isMedium) return []
  // Any other type counts as a film, also a missing one.
  if (type !== 'image' && type !== 'first_frame_image') return [{ url, type: 'video', cover }]
  // A first frame serves as its own thumbnail; a `thumbnail_uri` is ignored for it.
  const isOwnPreview = type === 'first_frame_image'
  return [
    {
      url,
      type: 'image',
      thumbnail: isOwnPreview ? url : thumbnail,
      size: typeof size === 'number' ? size : 0,
    },
  ]
}

/** The first film, else the first picture; before there is any, the template's own sample. */
function madeByTemplate({ payload }: GroupChatMessageModel): Found[] {
  const { generated_videos: videos = [], generated_images: images = [] } = payload?.output_params ?? {}
  const video = videos[0]?.result
  // An entry without an address doesn't count, so an unfinished film lets the first picture
  // through.
  if (video?.uri) return [{ url: video.uri, type: 'video', cover: video.first_frame ?? '' }]
  const image = images[0]?.result
  if (image?.uri) {
    const { uri: url, thumbnail_uri: thumbnail = '', size = 0 } = image
    return [{ url, type: 'image', thumbnail, size }]
  }
  const template = payload?.template_dict
  const type = template?.workflowCode === 'generate_image' ? 'image' : 'video'
  // The sample must be of the kind that the template makes: a picture among the samples of a film
  // template is passed over.
  const sample = template?.output?.data?.find((data) => data.type === type)
  if (!sample?.uri) return []
  const { uri: url, thumbnailUri: thumbnail = '', firstFrame: cover = '' } = sample
  return [type === 'image' ? { url, type, thumbnail } : { url, type, cover }]
}

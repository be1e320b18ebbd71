import { getFileType } from '../../model/message/GroupChatAttachmentsModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import type { TemplateMedia } from '../../model/message/templateMedia'
import { parseProduct } from '../../model/product/GroupCreateMessageModel'
import type { MediaItem } from '../../model/product/MediaItem'

/** Images and videos of a message, in display order. */
export function mediaOf(message: GroupChatMessageModel, isGameRoom: boolean): MediaItem[] {
  const { body, isGenerateTemp: isTemplate } = message
  const media = [
    ...(body.kind === 'template' ? getTemplateMedia(body.media) : []),
    ...(isGameRoom ? getGameMedia(message) : getAttachedMedia(message)),
  ]
  return media.map((item) => ({ cover: '', thumbnail: '', size: 0, isTemplate, id: message.id, ...item }))
}

type FoundMedia = Pick<MediaItem, 'url' | 'type'> & Partial<MediaItem>

function getAttachedMedia({ attachments = [], rawContent = '' }: GroupChatMessageModel): FoundMedia[] {
  return attachments.flatMap((attachment): FoundMedia[] => {
    const { attachment_url: url, attachment_thumbail_url: thumbnail = '', size } = attachment
    const type = getFileType(attachment, rawContent)
    if (!url || (type !== 'image' && type !== 'video')) return []
    if (type === 'video')
      return [{ url, type, cover: parseProduct(rawContent)?.dimensions?.first_frame ?? '' }]
    return [{ url, type, thumbnail, size: typeof size === 'number' ? size : 0 }]
  })
}

function getGameMedia({
  message_type,
  notification_type,
  output_params,
}: GroupChatMessageModel): FoundMedia[] {
  const { uri: url, type, thumbnail_uri: thumbnail = '', first_frame: cover = '', size } = output_params ?? {}
  const isGeneratedMedia =
    message_type === GroupChatMessageType.system && notification_type === 'game_aigc_generated' && url
  if (!isGeneratedMedia) return []
  const isFirstFrame = type === 'first_frame_image'
  const isImage = type === 'image' || isFirstFrame
  if (!isImage) return [{ url, type: 'video', cover }]
  return [
    {
      url,
      type: 'image',
      thumbnail: isFirstFrame ? url : thumbnail,
      size: typeof size === 'number' ? size : 0,
    },
  ]
}

/** The first video or else the first image. For a shared template, that is its sample. */
function getTemplateMedia({ imageUrl, videoUrl, uri, size }: TemplateMedia): FoundMedia[] {
  if (videoUrl) return [{ url: videoUrl, type: 'video', cover: imageUrl }]
  return uri ? [{ url: uri, type: 'image', thumbnail: imageUrl, size: size?.size ?? 0 }] : []
}

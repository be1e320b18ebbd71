/*
 * Picks one medium to represent a quoted message, based on the kind of its body. Kinds without a
 * case, such as `text` and `voice`, leave the switch and give undefined.
 */
import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** The media that `QuoteThumbnail` shows next to the text of a quoted message. For videos, `url` is the video itself. */
export interface QuoteMedia {
  kind: 'image' | 'video' | 'news' | 'slides' | 'report' | 'unknown'
  url?: string
}

/** Undefined for text messages. */
export function getQuoteMedia({ body, content }: GroupChatMessageModel): QuoteMedia | undefined {
  switch (body.kind) {
    case 'image':
      return { kind: 'image', url: body.url }
    case 'video':
      return { kind: 'video', url: body.url }
    case 'report':
    case 'slides':
      return { kind: body.kind }
    case 'news':
      return { kind: 'news', url: body.imageUrl ?? '' }
    case 'template': {
      const { videoUrl, imageUrl } = body.media
      // A template's video takes precedence, and its image is used only if `videoUrl` is
      // undefined.
      return videoUrl === undefined ? { kind: 'image', url: imageUrl } : { kind: 'video', url: videoUrl }
    }
    case 'files': {
      const [image] = body.images
      // `||` also skips an empty thumbnail address and takes the full image instead.
      if (image) return { kind: 'image', url: image.attachment_thumbail_url || image.attachment_url || '' }
      const [video] = body.videos
      if (video) return { kind: 'video', url: video.attachment_url ?? '' }
      const hasOtherFiles = body.audios.length + body.otherFiles.length > 0
      // Without images and videos, a body that has a text and no other files counts as text. An
      // empty text gives `unknown` even if there are no attachments.
      return content === '' || hasOtherFiles ? { kind: 'unknown' } : undefined
    }
  }
}

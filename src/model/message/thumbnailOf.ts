import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** Shown next to the text of a quoted message: an image, a video frame or an icon. */
export interface Thumbnail {
  kind: 'image' | 'video' | 'news' | 'slides' | 'report' | 'unknown'
  url?: string
}

/** The thumbnail of a quoted message. Undefined for text messages. */
export function thumbnailOf({ body, content }: GroupChatMessageModel): Thumbnail | undefined {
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
      return videoUrl === undefined ? { kind: 'image', url: imageUrl } : { kind: 'video', url: videoUrl }
    }
    case 'files': {
      const [image] = body.images
      if (image) return { kind: 'image', url: image.attachment_thumbail_url || image.attachment_url || '' }
      const [video] = body.videos
      if (video) return { kind: 'video', url: video.attachment_url ?? '' }
      const hasOtherFiles = body.audios.length + body.otherFiles.length > 0
      return content === '' || hasOtherFiles ? { kind: 'unknown' } : undefined
    }
  }
}

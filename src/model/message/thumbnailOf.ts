import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** What stands beside a message's words where it is quoted: a still of a picture or film, or the sign of its kind. */
export interface Thumbnail {
  kind: 'image' | 'video' | 'news' | 'slides' | 'report' | 'unknown'
  url?: string
}

/** Undefined for a message that is all words. */
export function thumbnailOf({ body, content }: GroupChatMessageModel): Thumbnail | undefined {
  switch (body.kind) {
    case 'photo':
      return { kind: 'image', url: body.url }
    case 'film':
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
      const [photo] = body.images
      if (photo) return { kind: 'image', url: photo.attachment_thumbail_url || photo.attachment_url || '' }
      const [film] = body.videos
      if (film) return { kind: 'video', url: film.attachment_url ?? '' }
      return content === '' || body.audios.length + body.otherFiles.length > 0
        ? { kind: 'unknown' }
        : undefined
    }
  }
}

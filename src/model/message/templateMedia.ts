import type { GroupChatMessageModel } from './GroupChatMessageModel'

export interface TemplateMedia {
  /** The picture, or the first one of the film; empty when only the film itself can tell. */
  imageUrl: string
  videoUrl?: string | undefined
  /** Names it among the pictures and films of the conversation. */
  uri?: string | undefined
  /** `size` is in bytes. */
  size?: { width?: number; height?: number; size?: number } | undefined
}

/** What a template has made; of one that is shared, its sample. A film goes before a picture. */
export function templateMedia({ payload, notification_type }: GroupChatMessageModel): TemplateMedia {
  const { generated_images: images = [], generated_videos: videos = [] } = payload?.output_params ?? {}
  const template = notification_type === 'user_share_filters' ? payload?.template_dict : undefined
  const samples = template?.output?.data ?? []
  const film = videos[0]?.result
  if (film) return { imageUrl: film.first_frame ?? '', videoUrl: film.uri ?? '', uri: film.uri, size: film }

  const sampleFilm =
    template?.workflowCode === 'generate_image' ? undefined : samples.find(({ type }) => type === 'video')
  if (sampleFilm) {
    const { uri = '', firstFrame = '' } = sampleFilm
    return { imageUrl: firstFrame.includes('http') ? firstFrame : '', videoUrl: uri, uri }
  }
  const made = images[0]?.result
  const sample = samples.find(({ type }) => type === 'image')
  const image = (made?.thumbnail_uri ?? made?.uri) || (sample?.thumbnailUri ?? sample?.uri)
  return { imageUrl: image ?? '', uri: made ? made.uri : sample?.uri, size: made }
}

import type { GroupChatMessageModel } from './GroupChatMessageModel'

export interface TemplateMedia {
  /** The image, or the video's poster image. Empty if the video has none. */
  imageUrl: string
  videoUrl?: string | undefined
  /** URL of the original file. */
  uri?: string | undefined
  /** `size` is in bytes. */
  size?: { width?: number; height?: number; size?: number } | undefined
}

/** The result of a template, or the sample of a shared template. Prefers videos over images. */
export function templateMedia({ payload, notification_type }: GroupChatMessageModel): TemplateMedia {
  const { generated_images: images = [], generated_videos: videos = [] } = payload?.output_params ?? {}
  const isSharedTemplate = notification_type === 'user_share_filters'
  const template = isSharedTemplate ? payload?.template_dict : undefined
  const samples = template?.output?.data ?? []
  const video = videos[0]?.result
  if (video)
    return { imageUrl: video.first_frame ?? '', videoUrl: video.uri ?? '', uri: video.uri, size: video }

  const onlyGeneratesImages = template?.workflowCode === 'generate_image'
  const sampleVideo = onlyGeneratesImages ? undefined : samples.find(({ type }) => type === 'video')
  if (sampleVideo) {
    const { uri = '', firstFrame = '' } = sampleVideo
    return { imageUrl: firstFrame.includes('http') ? firstFrame : '', videoUrl: uri, uri }
  }
  const image = images[0]?.result
  const sampleImage = samples.find(({ type }) => type === 'image')
  const resultUrl = image?.thumbnail_uri ?? image?.uri
  const sampleUrl = sampleImage?.thumbnailUri ?? sampleImage?.uri
  return { imageUrl: resultUrl || sampleUrl || '', uri: image ? image.uri : sampleImage?.uri, size: image }
}

import { type MediaPreview, MediaPreviewDialog } from '../../ui/media/preview/MediaPreviewDialog'
import type { Conversation } from '../Conversation'

/** Opens an image or video in the media viewer, together with all others of the conversation, oldest first. */
export function openInMediaViewer(
  { controller }: Conversation,
  url: string | undefined,
  options: Partial<MediaPreview> = {},
): void {
  const items = controller.mediaItems.reverse()
  const index = items.findIndex((item) => item.url === url)
  void MediaPreviewDialog.show({
    mediaItems: items,
    initialIndex: Math.max(0, index),
    ...options,
  })
}

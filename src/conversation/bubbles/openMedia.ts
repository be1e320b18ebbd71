import { type MediaPreview, MediaPreviewDialog } from '../../ui/media/preview/MediaPreviewDialog'
import type { Conversation } from '../Conversation'

/** Shows a picture or film among all others of the conversation, the oldest first. */
export function openMedia(
  { controller }: Conversation,
  url: string | undefined,
  more: Partial<MediaPreview> = {},
): void {
  const items = controller.mediaItems.reverse()
  const index = items.findIndex((item) => item.url === url)
  void MediaPreviewDialog.show({
    mediaItems: items,
    initialIndex: Math.max(0, index),
    ...more,
  })
}

import type { ReactNode } from 'react'
import { page } from '../../../core/navigator/page'
import type { MediaItem } from '../../../model/product/MediaItem'

export interface MediaPreview {
  mediaItems: readonly MediaItem[]
  initialIndex?: number
  /** In place of saving the item among the phone's downloads. */
  onDownload?: (item: MediaItem) => void
  /** Pictures show in full at once, as those do that a template has made. */
  showRemix?: boolean
  /** What a template has made can be made anew with this. */
  onRemix?: (item: MediaItem) => void
  /** More to do with an item, before what every item has; see MediaPreviewActionWidget. */
  customBottomActions?: (item: MediaItem, index: number) => ReactNode
}

const mediaPreviewPage = page<MediaPreview>(
  '/MediaPreviewDialog',
  async () => (await import('./MediaPreviewPage')).MediaPreviewPage,
  { kind: 'dialog', isAnimated: false },
)

export const MediaPreviewDialog = {
  /** Pictures and films in full, one at a time; nothing opens when there are none. Resolves when they are put away. */
  async show(preview: MediaPreview): Promise<void> {
    if (preview.mediaItems.length > 0) await mediaPreviewPage.open(preview)
  },
}

import type { ReactNode } from 'react'
import { page } from '../../../core/navigator/page'
import type { MediaItem } from '../../../model/product/MediaItem'

export interface MediaPreview {
  mediaItems: readonly MediaItem[]
  initialIndex?: number
  /** Replaces the default action of the download button, which saves the item to the phone's downloads. */
  onDownload?: (item: MediaItem) => void
  /** Loads full images right away. For images that were made with a template. */
  showRemix?: boolean
  /** Adds a button to items that were made with a template, for making another one. */
  onRemix?: (item: MediaItem) => void
  /** More buttons, which are placed before the standard ones. Use `MediaPreviewActionWidget`. */
  customBottomActions?: (item: MediaItem, index: number) => ReactNode
}

const mediaPreviewPage = page<MediaPreview>(
  '/MediaPreviewDialog',
  async () => (await import('./MediaPreviewPage')).MediaPreviewPage,
  { kind: 'dialog', isAnimated: false },
)

export const MediaPreviewDialog = {
  /** Opens a full-screen viewer for images and videos, unless there are none. Resolves when it's closed. */
  async show(preview: MediaPreview): Promise<void> {
    if (preview.mediaItems.length > 0) await mediaPreviewPage.open(preview)
  },
}

import { lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'
import type { MediaItem } from '../model/product/MediaItem'

const MediaPreviewPage = lazy(() =>
  import('./media/MediaPreviewPage').then((module) => ({ default: module.MediaPreviewPage })),
)

export const MediaPreviewDialog = {
  /** Pictures and films in full; nothing opens when there are none. With `onRemix` they can be made anew. */
  show(items: readonly MediaItem[], initialIndex: number, onRemix?: () => void): void {
    if (items.length === 0) return
    void navigator.push({
      name: '/MediaPreviewDialog',
      kind: 'sheet',
      render: () => <MediaPreviewPage items={items} initialIndex={initialIndex} onRemix={onRemix} />,
    })
  },
}

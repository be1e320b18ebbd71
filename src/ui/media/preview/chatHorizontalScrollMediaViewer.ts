import { page } from '../../../core/navigator/page'
import type { ImageItem } from '../../widgets/images/ImageItem'

/** The pictures of a message, from the first one on. Those that can't be had are left out. */
export const chatHorizontalScrollMediaViewer = page<{ items: readonly ImageItem[] }>(
  '/ChatHorizontalScrollMediaViewerWidget',
  async () => (await import('./ChatHorizontalScrollMediaViewerWidget')).ChatHorizontalScrollMediaViewerWidget,
  { kind: 'sheet' },
)

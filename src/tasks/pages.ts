import { page } from '../core/navigator/page'
import type { ImageItem } from '../ui/widgets/images/ImageItem'

/** Shows all images that a search has found. */
export const imageGalleryPage = page<{ images: readonly ImageItem[] }>(
  '/ImageGallery',
  async () => (await import('./progress/ImageGallery')).ImageGallery,
  { kind: 'sheet' },
)

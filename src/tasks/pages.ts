import { page } from '../core/navigator/page'
import type { ImageItem } from '../ui/widgets/images/ImageItem'

/** All pictures of a search. */
export const imageGallery = page<{ images: readonly ImageItem[] }>(
  '/ImageGallery',
  async () => (await import('./progress/ImageGallery')).ImageGallery,
  { kind: 'sheet' },
)

import { page } from '../../../core/navigator/page'
import type { ImageItem } from '../../widgets/images/ImageItem'

const imageBrowser = page(
  '/ImageBrowseWidget',
  async () => (await import('./ImageBrowseWidget')).ImageBrowseWidget,
  { kind: 'sheet' },
)
const imageActionBrowser = page(
  '/ImageBrowseEditWidget',
  async () => (await import('./ImageBrowseEditWidget')).ImageBrowseEditWidget,
  { kind: 'sheet' },
)

export const ImageViewerDialog = {
  /** Opens a sheet with images. Resolves when it's closed. */
  show: (items: readonly ImageItem[], index: number): Promise<void> =>
    imageBrowser.open({ items, initialIndex: index }),

  /** Opens images in full screen, with a download button that calls `onAction` with the index of the visible image. */
  showToEdit(items: readonly ImageItem[], index: number, onAction: (index: number) => void): void {
    void imageActionBrowser.open({ items, initialIndex: index, onAction })
  },
}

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
  /** Pictures to look at; resolves when they are put away. */
  show: (items: readonly ImageItem[], index: number): Promise<void> =>
    imageBrowser.open({ items, initialIndex: index }),

  /** Pictures to do something with: `onAction` gets the index of the one in sight. */
  showToEdit(items: readonly ImageItem[], index: number, onAction: (index: number) => void): void {
    void imageActionBrowser.open({ items, initialIndex: index, onAction })
  },
}

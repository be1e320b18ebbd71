import { lazy } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import type { ImageItem } from '../../widgets/images/ImageItem'

const ImageBrowseWidget = lazy(() =>
  import('./ImageBrowseWidget').then((module) => ({ default: module.ImageBrowseWidget })),
)
const ImageBrowseEditWidget = lazy(() =>
  import('./ImageBrowseEditWidget').then((module) => ({ default: module.ImageBrowseEditWidget })),
)

export const ImageViewerDialog = {
  /** Pictures to look at; resolves when they are put away. */
  show: (items: readonly ImageItem[], index: number): Promise<void> =>
    navigator.push({
      name: '/ImageBrowseWidget',
      kind: 'sheet',
      render: () => <ImageBrowseWidget items={items} initialIndex={index} />,
    }),

  /** Pictures to do something with: `onAction` gets the index of the one in sight. */
  showToEdit(items: readonly ImageItem[], index: number, onAction: (index: number) => void): void {
    void navigator.push({
      name: '/ImageBrowseEditWidget',
      kind: 'sheet',
      render: () => <ImageBrowseEditWidget items={items} initialIndex={index} onAction={onAction} />,
    })
  },
}

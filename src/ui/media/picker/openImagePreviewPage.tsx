import { lazy } from 'react'
import { navigator } from '../../../core/navigator/Navigator'

const ImagePreviewPage = lazy(() =>
  import('./ImagePreviewPage').then((module) => ({ default: module.ImagePreviewPage })),
)

const name = '/ImagePreviewPage'

/** Photos in full. A second tap while they are on their way does nothing. */
export function openImagePreviewPage(paths: readonly string[], index: number): void {
  if (navigator.top?.name === name) return
  void navigator.push({
    name,
    kind: 'dialog',
    render: () => <ImagePreviewPage paths={paths} initialIndex={index} />,
  })
}

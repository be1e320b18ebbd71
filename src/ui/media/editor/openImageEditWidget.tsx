/*
 * Pushes a page that edits one image onto the navigator, and loads the editor's code only when
 * that page first renders.
 */
import { lazy } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import type { MessageToPcEnum } from '../../dialogs/shareToPc/MessageToPcEnum'
import type { ImageItem } from '../../widgets/images/ImageItem'

/**
 * `lazy` needs a module with a default export, so the named one is wrapped.
 */
const ImageEditWidget = lazy(() =>
  import('./ImageEditWidget').then((module) => ({ default: module.ImageEditWidget })),
)

export function openImageEditWidget(item: ImageItem, kind: MessageToPcEnum): void {
  void navigator.push({
    name: '/ImageEditWidget',
    kind: 'page',
    render: () => <ImageEditWidget item={item} kind={kind} />,
  })
}

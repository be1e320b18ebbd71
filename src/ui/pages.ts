import { page } from '../core/navigator/page'
import type { Source } from './dialogs/SourcesDialog'
import type { MixedMediaItem } from './media/preview/MixedMediaItem'
import type { ImageItem } from './widgets/images/ImageItem'

export const sourcesDialog = page<{ sources: readonly Source[] }>(
  '/SourcesDialog',
  async () => (await import('./dialogs/SourcesDialog')).SourcesDialog,
  { kind: 'sheet' },
)

/** The phone lets nothing be saved; leads to where that can be changed. */
export const savePermissionDialog = page(
  '/SavingRefusedDialog',
  async () => (await import('./media/download/SavePermissionDialog')).SavePermissionDialog,
  { kind: 'dialog' },
)

/** A PDF that lies on the phone. */
export const pdfPreviewPage = page<{ path: string }>(
  '/PdfPreviewWidget',
  async () => (await import('./media/pdf/PdfPreviewWidget')).PdfPreviewWidget,
)

/** The app's own camera. Resolves to the photo, or to undefined when the user took none. */
export const cameraPickerPage = page<object, File>(
  '/CameraPicker',
  async () => (await import('./media/camera/CameraPickerPage')).CameraPickerPage,
)

/** Resolves to the local path of the photo that the user has chosen or taken, or to undefined. */
export const assetPickerPage = page<object, string>(
  '/AssetPicker',
  async () => (await import('./media/picker/AssetPickerPage')).AssetPickerPage,
)

/** Lets the user fill `maxCount` places with photos. */
export const imagePickerPage = page(
  '/ImagePickerPageOnlyFilters',
  async () => (await import('./media/picker/ImagePickerPageOnlyFilters')).ImagePickerPageOnlyFilters,
)

export const imagePreviewPage = page(
  '/ImagePreviewPage',
  async () => (await import('./media/picker/ImagePreviewPage')).ImagePreviewPage,
  { kind: 'dialog' },
)

/** A picture with the tools for it. */
export const imageEditPage = page(
  '/ImageEditWidget',
  async () => (await import('./media/editor/ImageEditWidget')).ImageEditWidget,
)

/** Found pictures and films, one at a time, each with its source. There has to be one. */
export const chatMixedMediaViewerDialog = page<{
  items: readonly MixedMediaItem[]
  initialIndex: number
  /** Stands below all of them. */
  title: string
}>(
  '/ChatMixedMediaViewerDialog',
  async () => (await import('./media/preview/ChatMixedMediaViewerWidget')).ChatMixedMediaViewerWidget,
  { kind: 'sheet' },
)

/** The pictures of a message, from the first one on. Those that can't be had are left out. */
export const chatHorizontalScrollMediaViewer = page<{ items: readonly ImageItem[] }>(
  '/ChatHorizontalScrollMediaViewerWidget',
  async () =>
    (await import('./media/preview/ChatHorizontalScrollMediaViewerWidget'))
      .ChatHorizontalScrollMediaViewerWidget,
  { kind: 'sheet' },
)

import { page } from '../core/navigator/page'
import type { Source } from './dialogs/SourcesDialog'
import type { MixedMediaItem } from './media/preview/MixedMediaItem'
import type { ImageItem } from './widgets/images/ImageItem'

export const sourcesDialog = page<{ sources: readonly Source[] }>(
  '/SourcesDialog',
  async () => (await import('./dialogs/SourcesDialog')).SourcesDialog,
  { kind: 'sheet' },
)

/** Explains that saving photos and videos isn't allowed, and opens the settings where the user can allow it. */
export const savePermissionDeniedDialog = page(
  '/SavingRefusedDialog',
  async () => (await import('./media/download/SavePermissionDeniedDialog')).SavePermissionDeniedDialog,
  { kind: 'dialog' },
)

/** Previews a local PDF. */
export const pdfPreviewPage = page<{ path: string }>(
  '/PdfPreviewWidget',
  async () => (await import('./media/pdf/PdfPreviewWidget')).PdfPreviewWidget,
)

/** The app's own camera. Resolves to the photo, or to undefined when the user took none. */
export const cameraPage = page<object, File>(
  '/CameraPicker',
  async () => (await import('./media/camera/CameraPage')).CameraPage,
)

/** Resolves to the local path of the photo that the user has chosen or taken, or to undefined. */
export const singlePhotoPickerPage = page<object, string>(
  '/AssetPicker',
  async () => (await import('./media/picker/SinglePhotoPickerPage')).SinglePhotoPickerPage,
)

/** Lets the user pick exactly `maxCount` photos. */
export const multiPhotoPickerPage = page(
  '/ImagePickerPageOnlyFilters',
  async () => (await import('./media/picker/ImagePickerPageOnlyFilters')).ImagePickerPageOnlyFilters,
)

export const imagePreviewPage = page(
  '/ImagePreviewPage',
  async () => (await import('./media/picker/ImagePreviewPage')).ImagePreviewPage,
  { kind: 'dialog' },
)

/** Image editor whose tools all continue on the desktop. */
export const editImageOnDesktopPage = page(
  '/ImageEditWidget',
  async () => (await import('./media/editor/ImageEditWidget')).ImageEditWidget,
)

/** Viewer for a report's images and videos, each with its source. `items` must not be empty. */
export const reportMediaViewer = page<{
  items: readonly MixedMediaItem[]
  initialIndex: number
  /** Shown below every item. */
  title: string
}>(
  '/ChatMixedMediaViewerDialog',
  async () => (await import('./media/preview/ChatMixedMediaViewerWidget')).ChatMixedMediaViewerWidget,
  { kind: 'sheet' },
)

/** Viewer for a message's images, starting with the first. Skips images that fail to load. */
export const searchResultImageViewer = page<{ items: readonly ImageItem[] }>(
  '/ChatHorizontalScrollMediaViewerWidget',
  async () =>
    (await import('./media/preview/ChatHorizontalScrollMediaViewerWidget'))
      .ChatHorizontalScrollMediaViewerWidget,
  { kind: 'sheet' },
)

import { page } from '../../core/navigator/page'

/** The app's own camera. Resolves to the photo, or to undefined when the user took none. */
export const cameraPickerPage = page<object, File>(
  '/CameraPicker',
  async () => (await import('./camera/CameraPickerPage')).CameraPickerPage,
)

/** Resolves to the local path of the photo that the user has chosen or taken, or to undefined. */
export const assetPickerPage = page<object, string>(
  '/AssetPicker',
  async () => (await import('./picker/AssetPickerPage')).AssetPickerPage,
)

/** Lets the user fill `maxCount` places with photos. */
export const imagePickerPage = page(
  '/ImagePickerPageOnlyFilters',
  async () => (await import('./picker/ImagePickerPageOnlyFilters')).ImagePickerPageOnlyFilters,
)

const imagePreviewPage = page(
  '/ImagePreviewPage',
  async () => (await import('./picker/ImagePreviewPage')).ImagePreviewPage,
  { kind: 'dialog' },
)

/** A picture with the tools for it. */
export const imageEditPage = page(
  '/ImageEditWidget',
  async () => (await import('./editor/ImageEditWidget')).ImageEditWidget,
)

/** Photos in full. A second tap while they are on their way does nothing. */
export function previewPhotos(paths: readonly string[], initialIndex: number): void {
  if (!imagePreviewPage.isOpen) void imagePreviewPage.open({ paths, initialIndex })
}

import { imagePreviewPage } from '../../pages'

/** Photos in full. A second tap while they are on their way does nothing. */
export function openPhotoPreview(paths: readonly string[], initialIndex: number): void {
  if (!imagePreviewPage.isOpen) void imagePreviewPage.open({ paths, initialIndex })
}

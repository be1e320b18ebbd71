import { imagePreviewPage } from '../../pages'

/** Shows photos in full screen. Ignores a second tap while the preview is loading. */
export function openPhotoPreview(paths: readonly string[], initialIndex: number): void {
  if (!imagePreviewPage.isOpen) void imagePreviewPage.open({ paths, initialIndex })
}

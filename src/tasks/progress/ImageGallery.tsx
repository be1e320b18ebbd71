/*
 * Lays images out as tiles in a sheet that is titled with their number. A tap on a tile closes the
 * sheet and hands the whole list to the viewer, together with the position of the tapped image.
 */
import { navigator } from '../../core/navigator/Navigator'
import { TitledSheet } from '../../ui/dialogs/TitledSheet'
import { ImageViewerDialog } from '../../ui/media/viewer/ImageViewerDialog'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { FailedMediaIcon } from '../../ui/widgets/images/FailedMediaIcon'
import type { ImageItem } from '../../ui/widgets/images/ImageItem'
import { UrlImage } from '../../ui/widgets/images/UrlImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ImageGallery.module.css'

export function ImageGallery({ images }: { images: readonly ImageItem[] }) {
  const openViewer = (index: number) => {
    // `pop` isn't told what to close, so it runs before the viewer opens, while this sheet is
    // still the latest page.
    navigator.pop()
    void ImageViewerDialog.show(images, index)
  }
  return (
    <TitledSheet title={`${images.length} Images`} className={styles.grid}>
      {images.map(({ url, title }, index) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: the same image may appear twice
          key={index}
          onTap={() => openViewer(index)}
          aria-label={title || String(index + 1)}
        >
          <UrlImage
            url={url}
            radius={8}
            placeholderWidget={<BuildShimmerContainer />}
            errorWidget={<FailedMediaIcon />}
          />
        </TapHigh>
      ))}
    </TitledSheet>
  )
}

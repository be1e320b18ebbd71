import type { MarkdownImage } from '../../ui/markdown/MarkdownComponents'
import { downloadMedia } from '../../ui/media/download/downloadMedia'
import { ImageViewerDialog } from '../../ui/media/viewer/ImageViewerDialog'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ImageGroup.module.css'
import { SingleImage } from './SingleImage'
import { useFailedImages } from './useFailedImages'
import { VideoFigure } from './VideoFigure'

const isVideoItem = ({ url }: MarkdownImage) => /\.(mp4|webm|mov)([?#]|$)/i.test(url)

/** The pictures and films between two paragraphs. A picture that can't be had leaves no gap. */
export function ImageGroup({ pictures }: { pictures: readonly MarkdownImage[] }) {
  const [gone, drop] = useFailedImages()
  const found = pictures.filter(({ url }) => url.startsWith('http') && !gone.includes(url))
  const still = found.filter((picture) => !isVideoItem(picture))
  const open = (index: number) => {
    const items = still.map(({ url }) => ({ url, thumbnail: url, title: '' }))
    ImageViewerDialog.showToEdit(
      items,
      index,
      (shown) => void downloadMedia('image', { url: items[shown]!.url, title: '' }),
    )
  }
  return (
    <>
      {still.length === 1 && (
        <SingleImage
          key={still[0]!.url}
          image={still[0]!}
          onTap={() => open(0)}
          onError={() => drop(still[0]!.url)}
        />
      )}
      {still.length > 1 && <ImageStrip images={still} onTap={open} onImageError={drop} />}
      {found.filter(isVideoItem).map((film) => (
        <VideoFigure key={film.url} video={film} />
      ))}
    </>
  )
}

interface ImageStripProps {
  images: readonly MarkdownImage[]
  onTap: (index: number) => void
  onImageError: (url: string) => void
}

/** Small pictures side by side. Where there are more than three, the third says so until the finger finds out. */
function ImageStrip({ images, onTap, onImageError }: ImageStripProps) {
  const hasMore = images.length > 3
  return (
    <div className={`${styles.strip} ${hasMore ? styles.hasMore : ''}`}>
      {images.map(({ url, altText }, index) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may come twice
          key={`${index} ${url}`}
          className={styles.small}
          aria-label={altText}
          onTap={() => onTap(index)}
        >
          <NetworkImage
            url={url}
            placeholder={<i className={styles.waiting} />}
            onFailed={() => onImageError(url)}
            fadesIn
          />
        </TapHigh>
      ))}
    </div>
  )
}

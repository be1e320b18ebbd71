/*
 * Sorts the media of one group into still images and videos, after it has dropped what can't be
 * shown. One still image goes to `SingleImage`, several go to a strip of thumbnails, and both open
 * the same viewer. A failure in either puts the URL on the list of failed ones, so the group
 * renders again without that image.
 */
import type { MarkdownImage } from '../../ui/markdown/MarkdownComponents'
import { downloadMedia } from '../../ui/media/download/downloadMedia'
import { ImageViewerDialog } from '../../ui/media/viewer/ImageViewerDialog'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ImageGroup.module.css'
import { SingleImage } from './SingleImage'
import { useFailedImages } from './useFailedImages'
import { VideoFigure } from './VideoFigure'

/**
 * The extension must end the URL or be followed by a query or fragment: `a.mp4?x=1` is a video,
 * `a.mp4.png` isn't.
 */
const isVideoItem = ({ url }: MarkdownImage) => /\.(mp4|webm|mov)([?#]|$)/i.test(url)

/** The images and videos between two paragraphs. Images that fail to load leave no gap. */
export function ImageGroup({ images }: { images: readonly MarkdownImage[] }) {
  const [failedUrls, addFailedUrl] = useFailedImages()
  // Relative paths and `data:` URLs are dropped here. Failures are kept by URL, so one failure
  // hides each copy of the same image.
  const available = images.filter(({ url }) => url.startsWith('http') && !failedUrls.includes(url))
  const stillImages = available.filter((item) => !isVideoItem(item))
  // The index counts still images only, as in the strip. The download callback reads the same
  // `items`, so its index stays right even if an image fails while the viewer is open.
  const openViewer = (index: number) => {
    const items = stillImages.map(({ url }) => ({ url, thumbnail: url, title: '' }))
    ImageViewerDialog.showToEdit(
      items,
      index,
      (viewedIndex) => void downloadMedia('image', { url: items[viewedIndex]!.url, title: '' }),
    )
  }
  // If all but one image of a strip fail, the last one moves to `SingleImage`. The key by URL
  // makes a different image start with fresh loading state.
  return (
    <>
      {stillImages.length === 1 && (
        <SingleImage
          key={stillImages[0]!.url}
          image={stillImages[0]!}
          onTap={() => openViewer(0)}
          onError={() => addFailedUrl(stillImages[0]!.url)}
        />
      )}
      {stillImages.length > 1 && (
        <ImageStrip images={stillImages} onTap={openViewer} onImageError={addFailedUrl} />
      )}
      {available.filter(isVideoItem).map((video) => (
        <VideoFigure key={video.url} video={video} />
      ))}
    </>
  )
}

interface ImageStripProps {
  images: readonly MarkdownImage[]
  onTap: (index: number) => void
  onImageError: (url: string) => void
}

/** Thumbnails side by side. If there are more than three, the third one has an arrow until the user scrolls. */
function ImageStrip({ images, onTap, onImageError }: ImageStripProps) {
  const hasMore = images.length > 3
  return (
    <div className={`${styles.strip} ${hasMore ? styles.hasMore : ''}`}>
      {images.map(({ url, altText }, index) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: the same image may appear twice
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

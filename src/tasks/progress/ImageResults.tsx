/*
 * Parses images from Markdown and shows a card with at most five tiles. If there are more images
 * than that, the last tile counts those left out. Every tile, whichever image it shows, opens the
 * gallery with the full list.
 */
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { FailedMediaIcon } from '../../ui/widgets/images/FailedMediaIcon'
import { UrlImage } from '../../ui/widgets/images/UrlImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { imageGalleryPage } from '../pages'
import styles from './ImageResults.module.css'
import { parseMarkdownImages } from './parseMarkdownImages'
import { ReadingCard } from './WebSearchResults'

const maxTiles = 5

/** Images that the assistant has found. A tap shows all of them. */
export function ImageResults({ markdown }: { markdown: string }) {
  const images = parseMarkdownImages(markdown)
  // Text without any image still gives a card with just a label, while blank text gives nothing at
  // all.
  if (images.length === 0) return markdown.trim() ? <ReadingCard sources={[]} label="Images" /> : null
  // The counter takes a tile of its own. Five images are all shown; six become four images and
  // "+2", so the counter is never "+1".
  const visibleImages = images.length > maxTiles ? images.slice(0, maxTiles - 1) : images
  const hiddenCount = images.length - visibleImages.length
  // Passes `images` rather than `visibleImages`, so the gallery also has those behind the counter.
  const openGallery = () => void imageGalleryPage.open({ images })
  return (
    <div className={styles.card}>
      <h3>
        <svg viewBox="0 0 16 16" aria-hidden>
          <rect x="1.8" y="2.5" width="12.4" height="11" rx="2.5" />
          <path d="m2 11 3.6-3.4 3.2 3M8.8 9.4l1.8-1.6 3.4 3" />
        </svg>
        Images
      </h3>
      <div className={styles.tiles}>
        {visibleImages.map(({ url, title }, index) => (
          <TapHigh
            // biome-ignore lint/suspicious/noArrayIndexKey: the same image may appear twice
            key={index}
            onTap={openGallery}
            aria-label={title || 'Images'}
          >
            <UrlImage
              url={url}
              width={60}
              height={45}
              radius={8}
              placeholderWidget={<BuildShimmerContainer />}
              errorWidget={<FailedMediaIcon />}
            />
          </TapHigh>
        ))}
        {hiddenCount > 0 && (
          <TapHigh className={styles.others} onTap={openGallery}>
            +{hiddenCount}
          </TapHigh>
        )}
      </div>
    </div>
  )
}

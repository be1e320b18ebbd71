import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { ErrorIcon } from '../../ui/widgets/images/ErrorIcon'
import { UrlImage } from '../../ui/widgets/images/UrlImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { imageGallery } from '../pages'
import styles from './ImageResults.module.css'
import { parseMarkdownImages } from './parseMarkdownImages'
import { ReadingCard } from './WebSearchResults'

const maxTiles = 5

/** Pictures that the assistant has come upon; a tap shows them all. */
export function ImageResults({ markdown }: { markdown: string }) {
  const images = parseMarkdownImages(markdown)
  if (images.length === 0) return markdown.trim() ? <ReadingCard sources={[]} label="Images" /> : null
  const shown = images.length > maxTiles ? images.slice(0, maxTiles - 1) : images
  const others = images.length - shown.length
  const open = () => void imageGallery.open({ images })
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
        {shown.map(({ url, title }, index) => (
          <TapHigh
            // biome-ignore lint/suspicious/noArrayIndexKey: one picture may come twice
            key={index}
            onTap={open}
            aria-label={title || 'Images'}
          >
            <UrlImage
              url={url}
              width={60}
              height={45}
              radius={8}
              placeholderWidget={<BuildShimmerContainer />}
              errorWidget={<ErrorIcon />}
            />
          </TapHigh>
        ))}
        {others > 0 && (
          <TapHigh className={styles.others} onTap={open}>
            +{others}
          </TapHigh>
        )}
      </div>
    </div>
  )
}

/*
 * Filters a group of pictures and films, and picks a layout by the number of still pictures left:
 * one in its own proportions, or a strip of small ones. Films follow below, one after another.
 * Pictures report their own failure through `drop`, and the next render leaves them out.
 */
import type { MarkdownPicture } from '../../ui/markdown/MarkdownParts'
import { downloadMedia } from '../../ui/media/download/downloadMedia'
import { ImageViewerDialog } from '../../ui/media/viewer/ImageViewerDialog'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { Film } from './Film'
import styles from './PictureGroup.module.css'
import { SinglePicture } from './SinglePicture'
import { useGone } from './useGone'

/**
 * Looks for the extension before a query, a fragment or the end, in upper or lower case, so
 * `b.MOV#t=2` counts as a film.
 */
const isFilm = ({ url }: MarkdownPicture) => /\.(mp4|webm|mov)([?#]|$)/i.test(url)

/** The pictures and films between two paragraphs. A picture that can't be had leaves no gap. */
export function PictureGroup({ pictures }: { pictures: readonly MarkdownPicture[] }) {
  const [gone, drop] = useGone()
  // What has no HTTP URL is left out from the start. `gone` holds URLs, not positions, because
  // positions shift when a picture drops out.
  const found = pictures.filter(({ url }) => url.startsWith('http') && !gone.includes(url))
  // Films must be taken out before the pictures are numbered, or a tap in the strip would open the
  // wrong one.
  const still = found.filter((picture) => !isFilm(picture))
  // `items` is fixed when the viewer opens, and `shown` is a position in it, so the download
  // matches the picture on view even if `still` changes meanwhile.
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
        <SinglePicture
          key={still[0]!.url}
          picture={still[0]!}
          onTap={() => open(0)}
          onGone={() => drop(still[0]!.url)}
        />
      )}
      {still.length > 1 && <Strip pictures={still} onTap={open} onGone={drop} />}
      {found.filter(isFilm).map((film) => (
        <Film key={film.url} film={film} />
      ))}
    </>
  )
}

interface StripProps {
  pictures: readonly MarkdownPicture[]
  onTap: (index: number) => void
  onGone: (url: string) => void
}

/** Small pictures side by side. Where there are more than three, the third says so until the finger finds out. */
function Strip({ pictures, onTap, onGone }: StripProps) {
  // Four pictures get the extra class, three don't.
  const hasMore = pictures.length > 3
  return (
    <div className={`${styles.strip} ${hasMore ? styles.hasMore : ''}`}>
      {pictures.map(({ url, text }, index) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may come twice
          key={`${index} ${url}`}
          className={styles.small}
          aria-label={text}
          onTap={() => onTap(index)}
        >
          <NetworkImage
            url={url}
            placeholder={<i className={styles.waiting} />}
            onFailed={() => onGone(url)}
            fadesIn
          />
        </TapHigh>
      ))}
    </div>
  )
}

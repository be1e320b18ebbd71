/*
 * Shows local photos one at a time in a zoomable pager, with thumbnails to jump between them.
 * Swiping and tapping a thumbnail both end in `setIndex`, and the new index moves the pager, the
 * highlight and the strip together.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { Spinner } from '../../widgets/Spinner'
import { SvgIcon } from '../../widgets/SvgIcon'
import { ViewerImage } from '../viewer/ViewerImage'
import { Zoomable, ZoomPager } from '../viewer/ZoomPager'
import type { Rect } from '../viewer/zoomGeometry'
import styles from './ImagePreviewPage.module.css'
import { Thumbnail } from './Thumbnail'

interface Props {
  /**
   * Must hold at least one path, as the effect below measures the current thumbnail. Each path is
   * also a React key, so none may occur twice.
   */
  paths: readonly string[]
  initialIndex: number
}

/** Full-screen photos with a strip of thumbnails at the bottom. */
export const ImagePreviewPage = observer(function ImagePreviewPage({ paths, initialIndex }: Props) {
  // `initialIndex` just seeds the state; from then on the page keeps its own position.
  const [index, setIndex] = useState(initialIndex)
  const strip = useRef<HTMLDivElement>(null)
  // Also runs after the first render, which brings the thumbnail of a photo far down the list into
  // view on opening.
  useEffect(() => scrollToThumbnail(strip.current!, index), [index])

  return (
    <div className={styles.page}>
      <h2 hidden>{S.current.preview}</h2>
      <ZoomPager count={paths.length} index={index} onIndexChange={setIndex} maxScale={maxZoomScale}>
        {(page) => (
          <Zoomable>
            <ViewerImage item={{ url: paths[page]! }} placeholder={<LoadingSpinner />} />
          </Zoomable>
        )}
      </ZoomPager>
      <header className={styles.top}>
        <button type="button" aria-label={S.current.back} onClick={() => navigator.pop()}>
          <SvgIcon name="icon_back" size={28} />
        </button>
      </header>
      <footer className={styles.bottom}>
        <div ref={strip} className={styles.strip}>
          {paths.map((path, photoIndex) => (
            <button
              key={path}
              type="button"
              className={`${styles.thumbnail} ${photoIndex === index ? styles.current : ''}`}
              aria-label={`${S.current.photo} ${photoIndex + 1}`}
              aria-current={photoIndex === index}
              onClick={() => setIndex(photoIndex)}
            >
              <Thumbnail path={path} />
            </button>
          ))}
        </div>
      </footer>
    </div>
  )
})

const LoadingSpinner = () => (
  <span className={styles.waiting}>
    <Spinner size={40} />
  </span>
)

/** Twice the scale at which the image covers the page. */
const maxZoomScale = (image: Rect, page: Rect) =>
  2 * Math.max(page.width / image.width, page.height / image.height)

/** Centers the thumbnail, unless at least half of it is already visible. */
function scrollToThumbnail(strip: HTMLElement, index: number): void {
  // The strip's children are exactly the thumbnail buttons in the order of `paths`, so a photo's
  // index finds its button. Another element in the strip would shift them.
  const thumbnail = strip.children[index] as HTMLElement
  const middle = thumbnail.offsetLeft + thumbnail.offsetWidth / 2
  // With `scrollLeft` 100 and `clientWidth` 300, middles from 100 to 400 count as visible. A
  // thumbnail 60 wide at 380 has its middle at 410, so the strip scrolls to 410 - 150 = 260.
  const isVisible = middle >= strip.scrollLeft && middle <= strip.scrollLeft + strip.clientWidth
  // Near the ends the target can lie outside the scroll range, even below 0; the browser limits
  // it.
  if (!isVisible) strip.scrollTo({ left: middle - strip.clientWidth / 2, behavior: 'smooth' })
}

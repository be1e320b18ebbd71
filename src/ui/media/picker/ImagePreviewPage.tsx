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
  paths: readonly string[]
  initialIndex: number
}

/** Photos in full, with all of them small along the bottom. */
export const ImagePreviewPage = observer(function ImagePreviewPage({ paths, initialIndex }: Props) {
  const [index, setIndex] = useState(initialIndex)
  const strip = useRef<HTMLDivElement>(null)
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
          {paths.map((path, photo) => (
            <button
              key={path}
              type="button"
              className={`${styles.thumbnail} ${photo === index ? styles.current : ''}`}
              aria-label={`${S.current.photo} ${photo + 1}`}
              aria-current={photo === index}
              onClick={() => setIndex(photo)}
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

const maxZoomScale = (picture: Rect, page: Rect) =>
  2 * Math.max(page.width / picture.width, page.height / picture.height)

/** A thumbnail whose middle is out of sight comes to the middle of the strip. */
function scrollToThumbnail(strip: HTMLElement, index: number): void {
  const thumbnail = strip.children[index] as HTMLElement
  const middle = thumbnail.offsetLeft + thumbnail.offsetWidth / 2
  const isSeen = middle >= strip.scrollLeft && middle <= strip.scrollLeft + strip.clientWidth
  if (!isSeen) strip.scrollTo({ left: middle - strip.clientWidth / 2, behavior: 'smooth' })
}

/*
 * A row of tappable thumbnails that follows the viewer's index. The parent owns the index: a tap
 * only reports the position through onSelect, and the strip scrolls once the new index comes back
 * as a prop.
 */
import { useLayoutEffect, useRef } from 'react'
import { svgUrl } from '../../pictures/svgUrl'
import { CommonCachedNetworkImageWidget } from '../../widgets/images/CommonCachedNetworkImageWidget'
import { TapHigh } from '../../widgets/TapHigh'
import styles from './ThumbnailStrip.module.css'

interface Props {
  items: readonly { url: string; isVideo: boolean }[]
  index: number
  onSelect: (index: number) => void
}

/** Thumbnails of all items in a viewer. The current one is larger and centered. */
export function ThumbnailStrip({ items, index, onSelect }: Props) {
  const strip = useRef<HTMLDivElement>(null)
  const hasScrolled = useRef(false)

  // A layout effect, so the strip is already in place at the first paint. The first scroll jumps
  // there, and later ones are animated.
  useLayoutEffect(() => {
    const { current: element } = strip
    // Relies on the thumbnails being the strip's direct children, in the order of the items. It's
    // undefined for an empty list or an index out of range.
    const thumbnail = element!.children[index] as HTMLElement | undefined
    if (!thumbnail) return
    // Puts the thumbnail's middle at the strip's middle. With an offset of 600, a width of 56 and
    // a strip of 360, left is 600 + 28 - 180 = 448. Near the ends, the browser limits the value to
    // the scrollable range.
    const left = thumbnail.offsetLeft + thumbnail.offsetWidth / 2 - element!.clientWidth / 2
    element!.scrollTo({ left, behavior: hasScrolled.current ? 'smooth' : 'instant' })
    hasScrolled.current = true
  }, [index])

  return (
    <div ref={strip} className={styles.strip}>
      {items.map(({ url, isVideo }, itemIndex) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: the same image may have been found twice
          key={`${itemIndex} ${url}`}
          className={styles.thumbnail}
          aria-current={itemIndex === index}
          aria-label={String(itemIndex + 1)}
          onTap={() => onSelect(itemIndex)}
        >
          <CommonCachedNetworkImageWidget
            urls={[url]}
            width={56}
            height={56}
            errorView={<img src={svgUrl(isVideo ? 'news_video_error' : 'report_placeholder')} alt="" />}
          />
          {isVideo && <img className={styles.play} src={svgUrl('ic_design_video')} alt="" />}
        </TapHigh>
      ))}
    </div>
  )
}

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

/** All pictures of a viewer, small; the one in sight is larger and stands in the middle. */
export function ThumbnailStrip({ items, index, onSelect }: Props) {
  const strip = useRef<HTMLDivElement>(null)
  const wasMoved = useRef(false)

  useLayoutEffect(() => {
    const { current: view } = strip
    const picked = view!.children[index] as HTMLElement | undefined
    if (!picked) return
    const left = picked.offsetLeft + picked.offsetWidth / 2 - view!.clientWidth / 2
    view!.scrollTo({ left, behavior: wasMoved.current ? 'smooth' : 'instant' })
    wasMoved.current = true
  }, [index])

  return (
    <div ref={strip} className={styles.strip}>
      {items.map(({ url, isVideo }, place) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may have been found twice
          key={`${place} ${url}`}
          className={styles.thumbnail}
          aria-current={place === index}
          aria-label={String(place + 1)}
          onTap={() => onSelect(place)}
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

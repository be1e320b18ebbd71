import { useLayoutEffect, useRef } from 'react'
import { picture } from '../../pictures/picture'
import { CommonCachedNetworkImageWidget } from '../../widgets/images/CommonCachedNetworkImageWidget'
import { TapHigh } from '../../widgets/TapHigh'
import styles from './ThumbnailStrip.module.css'

interface Props {
  items: readonly { url: string; isFilm: boolean }[]
  index: number
  onPick: (index: number) => void
}

/** All pictures of a viewer, small; the one in sight is larger and stands in the middle. */
export function ThumbnailStrip({ items, index, onPick }: Props) {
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
      {items.map(({ url, isFilm }, place) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may have been found twice
          key={`${place} ${url}`}
          className={styles.thumbnail}
          aria-current={place === index}
          aria-label={String(place + 1)}
          onTap={() => onPick(place)}
        >
          <CommonCachedNetworkImageWidget
            urls={[url]}
            width={56}
            height={56}
            errorView={<img src={picture(isFilm ? 'news_video_error' : 'report_placeholder')} alt="" />}
          />
          {isFilm && <img className={styles.play} src={picture('ic_design_video')} alt="" />}
        </TapHigh>
      ))}
    </div>
  )
}

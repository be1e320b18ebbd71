import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { whenIdle } from '../../ui/screen/whenIdle'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import type { ImageItem } from '../../ui/widgets/images/ImageItem'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ReportHorizontalMediaBrowseWidget.module.css'

interface Props {
  title: string
  items: readonly ImageItem[]
  onTap: (index: number) => void
  onBackgroundTap: () => void
  onImageError: (url: string) => void
  /** How far the title has gone, in its own widths. */
  onScroll: (way: number) => void
}

/** Before the strip is moved. Those beyond follow when a finger asks for them. */
const initialImageCount = 2

/** The title, and behind it the pictures, which grow as the finger draws them in. */
export function ReportHorizontalScrollerChangeWidget(props: Props) {
  const { title, items, onTap, onBackgroundTap, onImageError, onScroll } = props
  const strip = useRef<HTMLDivElement>(null)
  const [count, setCount] = useState(initialImageCount)
  useEffect(() => whenIdle(() => setCount(initialImageCount + 6)), [])
  const scroll = () => {
    const { scrollLeft, firstElementChild: heading } = strip.current!
    onScroll(scrollLeft / heading!.clientWidth)
    // Each is at least a fifth as wide as the strip.
    const next = initialImageCount + Math.ceil((scrollLeft / strip.current!.clientWidth) * 5) + 3
    if (next > count) setCount(next + 5)
  }
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: it lies before the cover, which is the button
    // biome-ignore lint/a11y/noStaticElementInteractions: as above
    <div
      ref={strip}
      className={`${styles.strip} ${items.length > 1 ? styles.scrolls : ''}`}
      onScroll={scroll}
      onClick={onBackgroundTap}
    >
      <Title text={title} />
      {items.slice(0, count).map(({ url, title }, index) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may come twice
          key={`${index} ${url}`}
          className={styles.item}
          aria-label={title ?? ''}
          onTap={() => onTap(index)}
        >
          <NetworkImage
            url={url}
            placeholder={<BuildShimmerContainer tone="grey" />}
            onFailed={() => onImageError(url)}
            fadesIn
          />
          {index === 1 && <span className={styles.count}>+{items.length - 1}</span>}
        </TapHigh>
      ))}
    </div>
  )
}

/** A short one is set larger; one that is too long ends before it reaches the buttons above. */
function Title({ text }: { text: string }) {
  const heading = useRef<HTMLHeadingElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another height
  useLayoutEffect(() => {
    const { classList, style, parentElement } = heading.current!
    const unit = parentElement!.clientWidth / 393
    classList.remove(styles.short!)
    style.webkitLineClamp = 'none'
    classList.toggle(styles.short!, heading.current!.scrollHeight <= 96 * unit)
    style.webkitLineClamp = String(Math.max(1, Math.floor(parentElement!.clientHeight / (28 * unit)) - 1))
  }, [text])
  return <h1 ref={heading}>{text}</h1>
}

import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { designWidth } from '../../ui/look/scaledLength'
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
  /** Called with the distance scrolled, as a multiple of the title's width. */
  onScroll: (progress: number) => void
}

/** Images rendered first. More follow when the browser is idle, and when the user scrolls. */
const initialImageCount = 2

/** The title and, next to it, the images, which grow while the user scrolls to them. */
export function ReportHorizontalScrollerChangeWidget(props: Props) {
  const { title, items, onTap, onBackgroundTap, onImageError, onScroll } = props
  const strip = useRef<HTMLDivElement>(null)
  const [renderedCount, setRenderedCount] = useState(initialImageCount)
  useEffect(() => whenIdle(() => setRenderedCount(initialImageCount + 6)), [])
  const handleScroll = () => {
    const { scrollLeft, firstElementChild: heading } = strip.current!
    onScroll(scrollLeft / heading!.clientWidth)
    // Each image is at least a fifth as wide as the strip.
    const neededCount = initialImageCount + Math.ceil((scrollLeft / strip.current!.clientWidth) * 5) + 3
    if (neededCount > renderedCount) setRenderedCount(neededCount + 5)
  }
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the cover below is the accessible button
    // biome-ignore lint/a11y/noStaticElementInteractions: as above
    <div
      ref={strip}
      className={`${styles.strip} ${items.length > 1 ? styles.scrolls : ''}`}
      onScroll={handleScroll}
      onClick={onBackgroundTap}
    >
      <Title text={title} />
      {items.slice(0, renderedCount).map(({ url, title }, index) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: the same image may appear twice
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

/** In design units. */
const [maxShortTitleHeight, lineHeight] = [96, 28]

/** Short titles get a larger font. Long ones are truncated before they reach the buttons above. */
function Title({ text }: { text: string }) {
  const heading = useRef<HTMLHeadingElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: measures each new text
  useLayoutEffect(() => {
    const { classList, style, parentElement } = heading.current!
    const scale = parentElement!.clientWidth / designWidth
    classList.remove(styles.short!)
    style.webkitLineClamp = 'none'
    classList.toggle(styles.short!, heading.current!.scrollHeight <= maxShortTitleHeight * scale)
    const visibleLines = Math.floor(parentElement!.clientHeight / (lineHeight * scale))
    style.webkitLineClamp = String(Math.max(1, visibleLines - 1))
  }, [text])
  return <h1 ref={heading}>{text}</h1>
}

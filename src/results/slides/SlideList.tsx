import { useEffect, useRef, useState } from 'react'
import { PinchScroll } from '../../ui/media/viewer/PinchScroll'
import { useNearPages } from '../../ui/media/viewer/useNearPages'
import { Slide } from './Slide'
import type { SlideDeck } from './SlideDeck'
import styles from './SlideList.module.css'

/** All slides of a deck below each other; two fingers enlarge them. */
export function SlideList({ deck, pages }: { deck: SlideDeck; pages: readonly string[] }) {
  const scroller = useRef<HTMLDivElement>(null)
  const [isFirstShown, setFirstShown] = useState(false)
  const near = useNearPages(scroller, isFirstShown)
  useEffect(() => new PinchScroll(scroller.current!).detach, [])
  return (
    <div ref={scroller} className={styles.scroller}>
      <div className={styles.list}>
        {pages.map((html, page) => (
          <Slide
            // biome-ignore lint/suspicious/noArrayIndexKey: a slide is its number
            key={page}
            deck={deck}
            html={html}
            page={page}
            isNear={near.has(page)}
            onShown={() => setFirstShown(true)}
          />
        ))}
      </div>
    </div>
  )
}

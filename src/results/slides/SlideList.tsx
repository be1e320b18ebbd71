import { useEffect, useRef } from 'react'
import { PinchScroll } from '../../ui/media/viewer/PinchScroll'
import { Slide } from './Slide'
import type { SlideDeck } from './SlideDeck'
import styles from './SlideList.module.css'
import { useSlidesInTurn } from './useSlidesInTurn'

/** All slides of a deck below each other; two fingers enlarge them. */
export function SlideList({ deck, pages }: { deck: SlideDeck; pages: readonly string[] }) {
  const scroller = useRef<HTMLDivElement>(null)
  const { isDue, onShown } = useSlidesInTurn(scroller)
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
            isNear={isDue(page)}
            onShown={onShown}
          />
        ))}
      </div>
    </div>
  )
}

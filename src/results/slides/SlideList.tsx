import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { PinchScroll } from '../../ui/media/viewer/PinchScroll'
import { Slide } from './Slide'
import type { SlideDeck } from './SlideDeck'
import styles from './SlideList.module.css'
import { useSlidesInTurn } from './useSlidesInTurn'

/** All slides of a deck below each other; two fingers enlarge them. */
export const SlideList = observer(function SlideList({ deck }: { deck: SlideDeck }) {
  // The first one's frame needs its time, as the back end does.
  const pages = deck.pages ?? [undefined]
  const scroller = useRef<HTMLDivElement>(null)
  const { isDue, onShown } = useSlidesInTurn(scroller, deck.pages)
  useEffect(() => new PinchScroll(scroller.current!).detach, [])
  return (
    <div ref={scroller} className={`${styles.scroller} ${deck.pages ? '' : styles.coming}`}>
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
})

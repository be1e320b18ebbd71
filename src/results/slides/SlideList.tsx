import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { DocumentZoom } from '../../ui/media/viewer/DocumentZoom'
import { Slide } from './Slide'
import type { SlideDeck } from './SlideDeck'
import styles from './SlideList.module.css'
import { useLazySlides } from './useLazySlides'

/** All slides of a deck, one below the other, with pinch zoom. */
export const SlideList = observer(function SlideList({ deck }: { deck: SlideDeck }) {
  // Create the iframe of the first slide, which takes a while, before the deck has loaded.
  const pages = deck.pages ?? [undefined]
  const scroller = useRef<HTMLDivElement>(null)
  const { shouldRender, onShown } = useLazySlides(scroller, deck.pages)
  useEffect(() => new DocumentZoom(scroller.current!).detach, [])
  return (
    <div ref={scroller} className={`${styles.scroller} ${deck.pages ? '' : styles.coming}`}>
      <div className={styles.list}>
        {pages.map((html, page) => (
          <Slide
            // biome-ignore lint/suspicious/noArrayIndexKey: slides have no id
            key={page}
            deck={deck}
            html={html}
            page={page}
            shouldRender={shouldRender(page)}
            onShown={onShown}
          />
        ))}
      </div>
    </div>
  )
})

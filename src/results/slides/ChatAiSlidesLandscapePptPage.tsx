import { useEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { useNearPages } from '../../ui/media/viewer/useNearPages'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ChatAiSlidesLandscapePptPage.module.css'
import { Slide } from './Slide'
import type { SlideDeck } from './SlideDeck'

/**
 * Plays a deck, one slide at a time. The slides lie on their side: whoever watches turns the phone. What scrolls stays
 * upright, for browsers take a finger's way for that of an element which isn't turned.
 */
export function ChatAiSlidesLandscapePptPage({ deck }: { deck: SlideDeck }) {
  const scroller = useRef<HTMLDivElement>(null)
  const [isFirstShown, setFirstShown] = useState(false)
  const near = useNearPages(scroller, isFirstShown)
  useEffect(() => {
    const view = scroller.current!
    const observer = new ResizeObserver(() => view.style.setProperty('--room', String(view.clientWidth)))
    observer.observe(view)
    return () => observer.disconnect()
  }, [])
  return (
    <div className={styles.page}>
      <div ref={scroller} className={styles.scroller}>
        <div>
          {deck.pages?.map((html, page) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a slide is its number
            <div key={page} className={styles.place}>
              <Slide
                deck={deck}
                html={html}
                page={page}
                isNear={near.has(page)}
                onShown={() => setFirstShown(true)}
              />
            </div>
          ))}
        </div>
      </div>
      <TapHigh className={styles.back} onTap={() => navigator.pop()} aria-label={S.current.back}>
        <PictureIcon name="ic_ppt_back" size={24} />
      </TapHigh>
    </div>
  )
}

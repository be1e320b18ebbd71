import { type UIEvent, useEffect, useRef } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ChatAiSlidesLandscapePptPage.module.css'
import { Slide } from './Slide'
import type { SlideDeck } from './SlideDeck'
import { useStaggeredSlides } from './useStaggeredSlides'

/** In milliseconds: so long the slides may glide on after a swipe. */
const maxMomentumMs = 1000

/**
 * Plays a deck, one slide at a time. On a screen that stays upright the slides lie on their side: whoever watches turns
 * the phone. What scrolls isn't turned, for browsers take a finger's way for that of an upright element.
 */
export function ChatAiSlidesLandscapePptPage({ deck }: { deck: SlideDeck }) {
  const scroller = useRef<HTMLDivElement>(null)
  /** Stays in sight when the screen turns, and with it the way that the slides follow each other. */
  const current = useRef(0)
  /** A glide that the turning screen has cut short goes on the old way, and would end at the first slide. */
  const heldUntil = useRef(0)
  const { shouldRender, onShown } = useStaggeredSlides(scroller, deck.pages)
  useEffect(() => {
    const view = scroller.current!
    const observer = new ResizeObserver(() => {
      const { clientWidth: across, clientHeight: down, style } = view
      if (hasRotated(view) && current.current > 0) heldUntil.current = performance.now() + maxMomentumMs
      style.setProperty('--across', String(across))
      style.setProperty('--down', String(down))
      scrollToSlide(view, current.current)
    })
    observer.observe(view)
    // For the keys of a desk.
    view.focus()
    return () => observer.disconnect()
  }, [])
  const follow = ({ currentTarget: view }: UIEvent<HTMLElement>) => {
    // The browser scrolls, too, while the screen turns.
    if (hasRotated(view)) return
    if (performance.now() < heldUntil.current) return scrollToSlide(view, current.current)
    current.current = Math.round(view.scrollLeft / view.clientWidth + view.scrollTop / view.clientHeight)
  }
  const letGo = () => {
    heldUntil.current = 0
  }
  return (
    <div className={styles.page} data-whole-window>
      <div ref={scroller} className={styles.scroller} tabIndex={-1} onScroll={follow} onPointerDown={letGo}>
        <div>
          {deck.pages?.map((html, page) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a slide is its number
            <div key={page} className={styles.place}>
              <Slide
                deck={deck}
                html={html}
                page={page}
                shouldRender={shouldRender(page)}
                onShown={onShown}
              />
            </div>
          ))}
        </div>
      </div>
      <TapHigh className={styles.back} onTap={() => navigator.pop()} aria-label={S.current.back}>
        <SvgIcon name="ic_ppt_back" size={24} />
      </TapHigh>
    </div>
  )
}

/** Since the slides were last fitted to it. */
const hasRotated = (view: HTMLElement) => String(view.clientWidth) !== view.style.getPropertyValue('--across')

/** It can go only one of the two ways. */
const scrollToSlide = (view: HTMLElement, page: number) =>
  view.scrollTo(view.clientWidth * page, view.clientHeight * page)

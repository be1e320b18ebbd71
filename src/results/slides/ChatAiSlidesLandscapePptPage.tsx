import { type UIEvent, useEffect, useRef } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ChatAiSlidesLandscapePptPage.module.css'
import { Slide } from './Slide'
import type { SlideDeck } from './SlideDeck'
import { useLazySlides } from './useLazySlides'

/** Longest time for which the slides may keep scrolling after a swipe. */
const maxMomentumMs = 1000

/**
 * Plays a deck, one slide at a time. On an upright screen, the slides are rotated, so that users turn the phone. The
 * scrolling element isn't, because browsers ignore the rotation when they translate swipes into scrolling.
 */
export function ChatAiSlidesLandscapePptPage({ deck }: { deck: SlideDeck }) {
  const scroller = useRef<HTMLDivElement>(null)
  /** The current slide. Stays visible when the screen rotates, which also changes the scroll direction. */
  const currentSlide = useRef(0)
  /**
   * Until this time, the current slide stays in place. If the screen rotates during momentum scrolling, the scrolling
   * continues in the old direction and would end at the first slide.
   */
  const lockedUntil = useRef(0)
  const { shouldRender, onShown } = useLazySlides(scroller, deck.pages)
  useEffect(() => {
    const view = scroller.current!
    const observer = new ResizeObserver(() => {
      const { clientWidth: width, clientHeight: height, style } = view
      if (hasRotated(view) && currentSlide.current > 0)
        lockedUntil.current = performance.now() + maxMomentumMs
      style.setProperty('--across', String(width))
      style.setProperty('--down', String(height))
      scrollToSlide(view, currentSlide.current)
    })
    observer.observe(view)
    // Enables scrolling with the keyboard.
    view.focus()
    return () => observer.disconnect()
  }, [])
  const handleScroll = ({ currentTarget: view }: UIEvent<HTMLElement>) => {
    // Ignore scrolling caused by the rotation of the screen.
    if (hasRotated(view)) return
    if (performance.now() < lockedUntil.current) return scrollToSlide(view, currentSlide.current)
    currentSlide.current = Math.round(view.scrollLeft / view.clientWidth + view.scrollTop / view.clientHeight)
  }
  const unlock = () => {
    lockedUntil.current = 0
  }
  return (
    <div className={styles.page} data-whole-window>
      <div
        ref={scroller}
        className={styles.scroller}
        tabIndex={-1}
        onScroll={handleScroll}
        onPointerDown={unlock}
      >
        <div>
          {deck.pages?.map((html, page) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: slides have no id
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

/** True if the screen has rotated since the slides were last fitted to it. */
const hasRotated = (view: HTMLElement) => String(view.clientWidth) !== view.style.getPropertyValue('--across')

/** Sets both offsets, although the slides only scroll in one direction. */
const scrollToSlide = (view: HTMLElement, page: number) =>
  view.scrollTo(view.clientWidth * page, view.clientHeight * page)

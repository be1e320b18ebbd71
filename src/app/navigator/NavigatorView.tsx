import { observer } from 'mobx-react-lite'
import { type AnimationEvent, Fragment, type RefObject, useEffect, useRef, useState } from 'react'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { IsPrerenderingContext } from '../../core/navigator/useIsPrerendering'
import { OwnRouteContext } from '../../core/navigator/useOwnRoute'
import { nextPaint } from '../../ui/screen/nextPaint'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { Spinner } from '../../ui/widgets/Spinner'
import { labelByHeading, lastInput, useRouteFocus, useUnfocusWhenCovered } from './focusManagement'
import styles from './NavigatorView.module.css'
import { swipeBack, useSwipeBack } from './swipeBack'

/** Shows the stack of routes, each on top of the one below, in a column as wide as a phone. */
export const NavigatorView = observer(function NavigatorView() {
  const { entries, prerendered } = navigator
  const lastPageIndex = entries.findLastIndex((entry) => entry.kind === 'page' && !entry.isClosing)
  const lastBlockingIndex = entries.findLastIndex((entry) => !entry.keepsKeyboardOpen && !entry.isClosing)
  return (
    <div className={styles.phone} id="phone">
      {(prerendered ? [...entries, prerendered] : entries).map((entry, index) => (
        <Fragment key={entry.id}>
          {/* Catches taps beside a page that is still sliding in */}
          {index > 0 && index === lastPageIndex && <div className={styles.shield} />}
          <RouteView
            entry={entry}
            isCovered={index < lastPageIndex}
            isBlocked={index < lastBlockingIndex}
            isOpen={entry !== prerendered}
          />
        </Fragment>
      ))}
    </div>
  )
})

const RouteView = observer(function RouteView({
  entry,
  isCovered,
  isBlocked,
  isOpen,
}: {
  entry: RouteEntry
  /** Another page is on top. */
  isCovered: boolean
  /** A page, dialog or sheet on top has to be closed first. */
  isBlocked: boolean
  isOpen: boolean
}) {
  const element = useRef<HTMLDivElement>(null)
  const isFullyCovered = useHiddenAfterTransition(element, isCovered)
  const isHidden = isFullyCovered && !swipeBack.isActive
  /** Once the exit animation has started, a page that opens on top must not cancel it. */
  const hasExitStarted = useRef(false)
  useSwipeBack(element, entry)
  const dialog = useRef<HTMLDivElement>(null)
  const isPage = entry.kind === 'page'
  const Container = isPage ? 'main' : 'div'
  useRouteFocus(isPage ? element : dialog, entry)
  useUnfocusWhenCovered(element, isCovered)

  useEffect(() => {
    // A covered page has no exit animation to wait for.
    if (entry.isClosing && isHidden) navigator.removeClosedEntry(entry)
  }, [entry, entry.isClosing, isHidden])

  /** Leaves out animations within the content, whose events bubble up here. */
  const isExitAnimation = ({ target }: AnimationEvent) =>
    entry.isClosing && (target === element.current || (target as Element).parentNode === element.current)
  const closingStyle = isCovered && !hasExitStarted.current ? styles.replaced : styles.leaving
  const className = [
    styles.route,
    styles[entry.kind],
    entry.isAnimated === false && styles.withoutAnimation,
    entry.slidesUp && styles.slidingUp,
    entry.isClosing && closingStyle,
    isHidden && styles.covered,
    !isOpen && styles.prerendered,
  ]
  const isInactive = isBlocked || !isOpen
  const content = (
    <IsPrerenderingContext value={!isOpen}>
      <CommonErrorWidget
        onRetry={entry.retryLoad}
        backButton={
          isPage && (
            <div className={styles.backBar}>
              <BackBar entry={entry} />
            </div>
          )
        }
      >
        <RouteContent entry={entry} />
      </CommonErrorWidget>
    </IsPrerenderingContext>
  )

  return (
    <Container
      ref={element}
      className={className.filter(Boolean).join(' ')}
      // Setting `inert` recalculates the styles of the whole page. For touch users, that waits until the page is
      // hidden, and the shield blocks taps meanwhile.
      inert={entry.isClosing || isFullyCovered || (isInactive && !lastInput.isTouch)}
      aria-hidden={isInactive || undefined}
      data-route={isOpen ? entry.name : undefined}
      data-leaving={entry.isClosing || undefined}
      tabIndex={isPage ? -1 : undefined}
      onAnimationStart={(event) => {
        if (isExitAnimation(event)) hasExitStarted.current = true
      }}
      onAnimationEnd={(event) => isExitAnimation(event) && navigator.removeClosedEntry(entry)}
    >
      {isPage ? (
        content
      ) : (
        <>
          <button
            type="button"
            className={styles.scrim}
            tabIndex={-1}
            aria-hidden
            onClick={() => entry.isDismissible !== false && navigator.remove(entry)}
          />
          <div ref={dialog} className={styles.content} role="dialog" aria-modal="true" tabIndex={-1}>
            {content}
          </div>
        </>
      )}
    </Container>
  )
})

const RouteContent = observer(function RouteContent({ entry }: { entry: RouteEntry }) {
  const content = entry.render()
  if (content) {
    return (
      <>
        <OwnRouteContext value={entry}>{content}</OwnRouteContext>
        <i ref={labelByHeading} hidden />
      </>
    )
  }
  // While the page's code is loading, show at least a back button.
  if (entry.kind !== 'page') return null
  return (
    <div className={styles.frame}>
      <BackBar entry={entry} />
      <Spinner size={24} />
    </div>
  )
})

function BackBar({ entry }: { entry: RouteEntry }) {
  return <ComAppBar showLeading={entry !== navigator.stack[0]} onPop={() => navigator.remove(entry)} />
}

/**
 * True once the pages above have slid in completely. Waits for the actual animations, because they take longer on a
 * busy phone.
 */
function useHiddenAfterTransition(page: RefObject<HTMLElement | null>, isCovered: boolean): boolean {
  const [isHidden, setHidden] = useState(isCovered)
  useEffect(() => {
    if (!isCovered) return setHidden(false)
    let isCurrent = true
    void waitForTransitions(page.current!).then(() => isCurrent && setHidden(true))
    return () => {
      isCurrent = false
    }
  }, [page, isCovered])
  return isCovered && isHidden
}

async function waitForTransitions(covered: Element): Promise<void> {
  // The animations start with the first frame. Calling `getAnimations` earlier would force a layout of an unfinished
  // page.
  await nextPaint()
  const pagesAbove: Element[] = []
  for (let next = covered.nextElementSibling; next; next = next.nextElementSibling) pagesAbove.push(next)
  // `finished` rejects if a page is closed while it slides in.
  await Promise.allSettled(pagesAbove.flatMap((page) => page.getAnimations()).map(({ finished }) => finished))
}

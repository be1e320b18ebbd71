import { observer } from 'mobx-react-lite'
import { type AnimationEvent, Fragment, type RefObject, useEffect, useRef, useState } from 'react'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { IsOpenContext } from '../../core/navigator/useIsOpen'
import { OwnRouteContext } from '../../core/navigator/useOwnRoute'
import { nextPaint } from '../../ui/screen/nextPaint'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { Spinner } from '../../ui/widgets/Spinner'
import { labelByHeading, lastInput, useBlurWhenCovered, useFocusTrap } from './focusManagement'
import styles from './NavigatorView.module.css'
import { swipeBack, useSwipeBack } from './swipeBack'

/** Shows the stack of routes, each on top of the one below, in a column as wide as a phone. */
export const NavigatorView = observer(function NavigatorView() {
  const { entries, prerendered } = navigator
  const lastPage = entries.findLastIndex((entry) => entry.kind === 'page' && !entry.isClosing)
  const lastInUse = entries.findLastIndex((entry) => !entry.keepsKeyboardOpen && !entry.isClosing)
  return (
    <div className={styles.phone} id="phone">
      {(prerendered ? [...entries, prerendered] : entries).map((entry, index) => (
        <Fragment key={entry.id}>
          {/* Takes the taps that miss a page on its way in */}
          {index > 0 && index === lastPage && <div className={styles.shield} />}
          <RouteView
            entry={entry}
            isCovered={index < lastPage}
            isBlocked={index < lastInUse}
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
  /** By a page. */
  isCovered: boolean
  /** Of a page, a dialog or a sheet, which has to be closed first. */
  isBlocked: boolean
  isOpen: boolean
}) {
  const element = useRef<HTMLDivElement>(null)
  const hasVanished = useHiddenAfterTransition(element, isCovered)
  const isHidden = hasVanished && !swipeBack.isActive
  /** From then on it goes: what comes meanwhile doesn't call it back. */
  const wasSeenLeaving = useRef(false)
  useSwipeBack(element, entry)
  const dialog = useRef<HTMLDivElement>(null)
  const isPage = entry.kind === 'page'
  const Route = isPage ? 'main' : 'div'
  useFocusTrap(isPage ? element : dialog, entry)
  useBlurWhenCovered(element, isCovered)

  useEffect(() => {
    // Nobody sees a covered page leave, so it has no animation to wait for.
    if (entry.isClosing && isHidden) navigator.removeClosedEntry(entry)
  }, [entry, entry.isClosing, isHidden])

  const isWayOut = ({ target }: AnimationEvent) =>
    entry.isClosing && (target === element.current || (target as Element).parentNode === element.current)
  const className = [
    styles.route,
    styles[entry.kind],
    entry.isAnimated === false && styles.still,
    entry.slidesUp && styles.rising,
    entry.isClosing && (isCovered && !wasSeenLeaving.current ? styles.replaced : styles.leaving),
    isHidden && styles.covered,
    !isOpen && styles.prepared,
  ]
  const isOutOfReach = isBlocked || !isOpen
  const content = (
    <IsOpenContext value={isOpen}>
      <CommonErrorWidget
        onRetry={entry.retryLoad}
        backButton={
          isPage && (
            <div className={styles.wayBack}>
              <BackBar entry={entry} />
            </div>
          )
        }
      >
        <RouteContent entry={entry} />
      </CommonErrorWidget>
    </IsOpenContext>
  )

  return (
    <Route
      ref={element}
      className={className.filter(Boolean).join(' ')}
      // All that is in the page is styled anew for it, which can wait until nobody sees it: a finger meets the shield.
      inert={entry.isClosing || hasVanished || (isOutOfReach && !lastInput.isFinger)}
      aria-hidden={isOutOfReach || undefined}
      data-route={isOpen ? entry.name : undefined}
      data-leaving={entry.isClosing || undefined}
      tabIndex={isPage ? -1 : undefined}
      onAnimationStart={(event) => {
        if (isWayOut(event)) wasSeenLeaving.current = true
      }}
      onAnimationEnd={(event) => isWayOut(event) && navigator.removeClosedEntry(entry)}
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
    </Route>
  )
})

const RouteContent = observer(function Content({ entry }: { entry: RouteEntry }) {
  const content = entry.render()
  if (content) {
    return (
      <>
        <OwnRouteContext value={entry}>{content}</OwnRouteContext>
        <i ref={labelByHeading} hidden />
      </>
    )
  }
  // While its code is on its way, a page has at least a way back.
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

/** A covered page stays in sight until the page above it has slid in, which takes a busy phone longer. */
function useHiddenAfterTransition(page: RefObject<HTMLElement | null>, isCovered: boolean): boolean {
  const [isHidden, setHidden] = useState(isCovered)
  useEffect(() => {
    if (!isCovered) return setHidden(false)
    let isWanted = true
    void waitForTransitions(page.current!).then(() => isWanted && setHidden(true))
    return () => {
      isWanted = false
    }
  }, [page, isCovered])
  return isCovered && isHidden
}

async function waitForTransitions(covered: Element): Promise<void> {
  // It is on its way from the first frame on; to ask earlier would have the browser lay it out before it is complete.
  await nextPaint()
  const above: Element[] = []
  for (let next = covered.nextElementSibling; next; next = next.nextElementSibling) above.push(next)
  // One that is closed on its way in never arrives.
  await Promise.allSettled(above.flatMap((page) => page.getAnimations()).map(({ finished }) => finished))
}

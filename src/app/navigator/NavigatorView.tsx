import { observer } from 'mobx-react-lite'
import { type AnimationEvent, Fragment, type RefObject, useEffect, useRef, useState } from 'react'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { IsOpen } from '../../core/navigator/useIsOpen'
import { OwnRoute } from '../../core/navigator/useOwnRoute'
import { painted } from '../../ui/screen/painted'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { Spinner } from '../../ui/widgets/Spinner'
import { input, nameView, useBlurWhenCovered, useFocusWithin } from './keyboardUse'
import styles from './NavigatorView.module.css'
import { swipeBack, useSwipeBack } from './swipeBack'

/** Shows the stack of routes, each on top of the one below, in a column as wide as a phone. */
export const NavigatorView = observer(function NavigatorView() {
  const { entries, prepared } = navigator
  const lastPage = entries.findLastIndex((entry) => entry.kind === 'page' && !entry.isLeaving)
  const lastInUse = entries.findLastIndex((entry) => !entry.leavesKeyboard && !entry.isLeaving)
  return (
    <div className={styles.phone} id="phone">
      {(prepared ? [...entries, prepared] : entries).map((entry, index) => (
        <Fragment key={entry.id}>
          {/* Takes the taps that miss a page on its way in */}
          {index > 0 && index === lastPage && <div className={styles.shield} />}
          <RouteView
            entry={entry}
            isCovered={index < lastPage}
            isBeneath={index < lastInUse}
            isOpen={entry !== prepared}
          />
        </Fragment>
      ))}
    </div>
  )
})

const RouteView = observer(function RouteView({
  entry,
  isCovered,
  isBeneath,
  isOpen,
}: {
  entry: RouteEntry
  /** By a page. */
  isCovered: boolean
  /** Of a page, a dialog or a sheet, which has to be closed first. */
  isBeneath: boolean
  isOpen: boolean
}) {
  const element = useRef<HTMLDivElement>(null)
  const hasVanished = useOnceHidden(element, isCovered)
  const isHidden = hasVanished && !swipeBack.isActive
  /** From then on it goes: what comes meanwhile doesn't call it back. */
  const wasSeenLeaving = useRef(false)
  useSwipeBack(element, entry)
  const dialog = useRef<HTMLDivElement>(null)
  const isPage = entry.kind === 'page'
  const Route = isPage ? 'main' : 'div'
  useFocusWithin(isPage ? element : dialog, entry)
  useBlurWhenCovered(element, isCovered)

  useEffect(() => {
    // Nobody sees a covered page leave, so it has no animation to wait for.
    if (entry.isLeaving && isHidden) navigator.forget(entry)
  }, [entry, entry.isLeaving, isHidden])

  const isWayOut = ({ target }: AnimationEvent) =>
    entry.isLeaving && (target === element.current || (target as Element).parentNode === element.current)
  const className = [
    styles.route,
    styles[entry.kind],
    entry.isAnimated === false && styles.still,
    entry.isRising && styles.rising,
    entry.isLeaving && (isCovered && !wasSeenLeaving.current ? styles.replaced : styles.leaving),
    isHidden && styles.covered,
    !isOpen && styles.prepared,
  ]
  const isOutOfReach = isBeneath || !isOpen
  const content = (
    <IsOpen value={isOpen}>
      <CommonErrorWidget
        onRetry={entry.fetchAgain}
        wayBack={
          isPage && (
            <div className={styles.wayBack}>
              <WayBack entry={entry} />
            </div>
          )
        }
      >
        <Content entry={entry} />
      </CommonErrorWidget>
    </IsOpen>
  )

  return (
    <Route
      ref={element}
      className={className.filter(Boolean).join(' ')}
      // All that is in the page is styled anew for it, which can wait until nobody sees it: a finger meets the shield.
      inert={entry.isLeaving || hasVanished || (isOutOfReach && !input.isFinger)}
      aria-hidden={isOutOfReach || undefined}
      data-route={isOpen ? entry.name : undefined}
      data-leaving={entry.isLeaving || undefined}
      tabIndex={isPage ? -1 : undefined}
      onAnimationStart={(event) => {
        if (isWayOut(event)) wasSeenLeaving.current = true
      }}
      onAnimationEnd={(event) => isWayOut(event) && navigator.forget(entry)}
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

const Content = observer(function Content({ entry }: { entry: RouteEntry }) {
  const content = entry.render()
  if (content) {
    return (
      <>
        <OwnRoute value={entry}>{content}</OwnRoute>
        <i ref={nameView} hidden />
      </>
    )
  }
  // While its code is on its way, a page has at least a way back.
  if (entry.kind !== 'page') return null
  return (
    <div className={styles.frame}>
      <WayBack entry={entry} />
      <Spinner size={24} />
    </div>
  )
})

function WayBack({ entry }: { entry: RouteEntry }) {
  return <ComAppBar showLeading={entry !== navigator.stack[0]} onPop={() => navigator.remove(entry)} />
}

/** A covered page stays in sight until the page above it has slid in, which takes a busy phone longer. */
function useOnceHidden(page: RefObject<HTMLElement | null>, isCovered: boolean): boolean {
  const [isHidden, setHidden] = useState(isCovered)
  useEffect(() => {
    if (!isCovered) return setHidden(false)
    let isWanted = true
    void whenArrived(page.current!).then(() => isWanted && setHidden(true))
    return () => {
      isWanted = false
    }
  }, [page, isCovered])
  return isCovered && isHidden
}

async function whenArrived(covered: Element): Promise<void> {
  // It is on its way from the first frame on; to ask earlier would have the browser lay it out before it is complete.
  await painted()
  const above: Element[] = []
  for (let next = covered.nextElementSibling; next; next = next.nextElementSibling) above.push(next)
  // One that is closed on its way in never arrives.
  await Promise.allSettled(above.flatMap((page) => page.getAnimations()).map(({ finished }) => finished))
}

import { type RefObject, useEffect, useRef } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { isThrown, useDrag } from '../gestures/useDrag'

/** The sheet follows the finger down, and closes when it is let go far or fast. */
export function useSheetDrag<Sheet extends HTMLElement>(): RefObject<Sheet | null> {
  const sheet = useRef<Sheet>(null)
  const move = (distance: number) => {
    sheet.current!.style.transform = distance ? `translateY(${distance}px)` : ''
  }
  const attach = useDrag(
    {
      starts: (event) => event.pointerType !== 'mouse' && !isScrolled(event),
      // Upwards or aside, the finger means what lies in the sheet.
      accepts: ({ x, y }) => y > Math.abs(x),
      move: ({ y }) => move(Math.max(0, y)),
      end({ y }, time) {
        const distance = Math.max(0, y)
        if (isThrown(distance, time) || distance > sheet.current!.offsetHeight / 3) return navigator.pop()
        sheet.current!.animate([{ transform: `translateY(${distance}px)` }, { transform: 'none' }], {
          duration: 200,
          easing: 'ease-out',
        })
        move(0)
      },
    },
    { holdsScroll: true },
  )
  useEffect(() => attach(sheet.current), [attach])
  return sheet
}

/** What lies under the finger has to come back to its beginning first. */
const isScrolled = (event: PointerEvent) =>
  event.composedPath().some((element) => element instanceof Element && element.scrollTop > 0)

// @vitest-environment jsdom
import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { navigator } from '../../core/navigator/Navigator'
import { BottomSheet } from './BottomSheet'

type Points = [y: number, timeStamp: number][]

test.each<[string, Points, boolean, boolean]>([
  [
    'a slow swipe of 150 px',
    [
      [150, 2000],
      [150, 2500],
    ],
    false,
    false,
  ],
  [
    'a slow swipe of 151 px',
    [
      [151, 2000],
      [151, 2500],
    ],
    true,
    false,
  ],
  [
    'a short flick',
    [
      [6, 10],
      [14, 20],
    ],
    true,
    false,
  ],
  [
    'a flick after a pause',
    [
      [20, 900],
      [20, 1900],
      [40, 1930],
    ],
    true,
    false,
  ],
  ['a shaky tap', [[9, 10]], false, false],
  [
    'a flick back up',
    [
      [100, 900],
      [60, 930],
    ],
    false,
    false,
  ],
  [
    'a long, fast swipe',
    [
      [60, 50],
      [120, 100],
    ],
    true,
    true,
  ],
])('%s closes a sheet with `closesOnFlick`: $2, without: $3', (_, points, withFlick, withoutFlick) => {
  const pop = vi.spyOn(navigator, 'pop').mockReturnValue()
  Object.defineProperty(HTMLElement.prototype, 'offsetHeight', { configurable: true, value: 600 })
  HTMLElement.prototype.animate = () => ({}) as Animation
  for (const [closesOnFlick, isClosed] of [
    [true, withFlick],
    [false, withoutFlick],
  ] as const) {
    pop.mockClear()
    const { unmount } = render(<BottomSheet closesOnFlick={closesOnFlick}>Players</BottomSheet>)
    const fire = (type: string, clientY: number, timeStamp: number) => {
      const event = new PointerEvent(type, {
        pointerId: 1,
        isPrimary: true,
        bubbles: true,
        clientX: 0,
        clientY,
      })
      screen
        .getByText('Players')
        .dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: timeStamp }))
    }
    fire('pointerdown', 0, 0)
    for (const [y, timeStamp] of points) fire('pointermove', y, timeStamp)
    fire('pointerup', ...points.at(-1)!)
    expect(pop).toHaveBeenCalledTimes(isClosed ? 1 : 0)
    unmount()
  }
})

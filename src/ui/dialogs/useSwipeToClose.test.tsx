// @vitest-environment jsdom
import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { navigator } from '../../core/navigator/Navigator'
import { BottomSheet } from './BottomSheet'

type Way = [y: number, at: number][]

test.each<[string, Way, { light: boolean; other: boolean }]>([
  [
    'a slow way of 150 pixels',
    [
      [150, 2000],
      [150, 2500],
    ],
    { light: false, other: false },
  ],
  [
    'one more',
    [
      [151, 2000],
      [151, 2500],
    ],
    { light: true, other: false },
  ],
  [
    'a short flick',
    [
      [6, 10],
      [14, 20],
    ],
    { light: true, other: false },
  ],
  [
    'a flick after a rest',
    [
      [20, 900],
      [20, 1900],
      [40, 1930],
    ],
    { light: true, other: false },
  ],
  ['a tap that slips', [[9, 10]], { light: false, other: false }],
  [
    'a flick back up',
    [
      [100, 900],
      [60, 930],
    ],
    { light: false, other: false },
  ],
  [
    'a long throw',
    [
      [60, 50],
      [120, 100],
    ],
    { light: true, other: true },
  ],
])('%s closes the sheets that it should', (_, way, closes) => {
  const pop = vi.spyOn(navigator, 'pop').mockReturnValue()
  Object.defineProperty(HTMLElement.prototype, 'offsetHeight', { configurable: true, value: 600 })
  HTMLElement.prototype.animate = () => ({}) as Animation
  for (const [isLight, isClosed] of [
    [true, closes.light],
    [false, closes.other],
  ] as const) {
    pop.mockClear()
    const { unmount } = render(<BottomSheet closesOnFlick={isLight}>Players</BottomSheet>)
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
    for (const [y, at] of way) fire('pointermove', y, at)
    fire('pointerup', ...way.at(-1)!)
    expect(pop).toHaveBeenCalledTimes(isClosed ? 1 : 0)
    unmount()
  }
})

// @vitest-environment jsdom
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { type DragHandlers, useDrag } from './useDrag'

function Box({ drag, name, children }: { drag: DragHandlers; name: string; children?: React.ReactNode }) {
  return (
    <div ref={useDrag(drag, { threshold: 6 })} data-testid={name}>
      {children}
    </div>
  )
}

test('of two drags within each other, the inner one has the finger unless it goes another way', () => {
  const seen: string[] = []
  const follow = (name: string): DragHandlers => ({
    onMove: ({ x, y }) => seen.push(`${name} ${x},${y}`),
    onEnd: () => seen.push(`${name} ends`),
  })
  render(
    <Box name="outer" drag={follow('outer')}>
      <Box name="inner" drag={{ ...follow('inner'), acceptsDirection: ({ x, y }) => y > x }} />
    </Box>,
  )
  const drag = (...way: [number, number][]) => {
    const finger = { pointerId: 1, isPrimary: true, bubbles: true }
    const fire = (type: string, [clientX, clientY] = [0, 0]) =>
      screen.getByTestId('inner').dispatchEvent(new PointerEvent(type, { ...finger, clientX, clientY }))
    fire('pointerdown')
    for (const point of way) fire('pointermove', point)
    fire('pointerup', way.at(-1))
    return seen.splice(0)
  }
  expect(drag([1, 2], [1, 9], [20, 9])).toEqual(['inner 1,9', 'inner 20,9', 'inner ends'])
  expect(drag([9, 1], [9, 20])).toEqual(['outer 9,1', 'outer 9,20', 'outer ends'])
  expect(drag([2, 2])).toEqual([])
})

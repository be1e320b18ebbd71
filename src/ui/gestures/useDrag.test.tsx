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

test('a drag goes to the inner of two nested elements, or to the outer one if the inner one rejects the direction', () => {
  const events: string[] = []
  const recordEvents = (name: string): DragHandlers => ({
    onMove: ({ x, y }) => events.push(`${name} ${x},${y}`),
    onEnd: () => events.push(`${name} ends`),
  })
  render(
    <Box name="outer" drag={recordEvents('outer')}>
      <Box name="inner" drag={{ ...recordEvents('inner'), acceptsDirection: ({ x, y }) => y > x }} />
    </Box>,
  )
  const drag = (...points: [number, number][]) => {
    const pointer = { pointerId: 1, isPrimary: true, bubbles: true }
    const fire = (type: string, [clientX, clientY] = [0, 0]) =>
      screen.getByTestId('inner').dispatchEvent(new PointerEvent(type, { ...pointer, clientX, clientY }))
    fire('pointerdown')
    for (const point of points) fire('pointermove', point)
    fire('pointerup', points.at(-1))
    return events.splice(0)
  }
  expect(drag([1, 2], [1, 9], [20, 9])).toEqual(['inner 1,9', 'inner 20,9', 'inner ends'])
  expect(drag([9, 1], [9, 20])).toEqual(['outer 9,1', 'outer 9,20', 'outer ends'])
  expect(drag([2, 2])).toEqual([])
})

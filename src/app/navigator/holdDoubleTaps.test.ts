// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { navigator } from '../../core/navigator/Navigator'
import { holdDoubleTaps } from './holdDoubleTaps'

test('the second of two quick taps does nothing where the first has opened a page, and what it always does elsewhere', () => {
  holdDoubleTaps()
  const open = (name: string) => void navigator.push({ name, kind: 'page', render: () => null })
  open('/Home')
  const tapped = vi.fn()
  document.body.onclick = tapped
  let now = 0
  const tap = (wait: number, x = 50) => {
    const event = new MouseEvent('click', { bubbles: true, clientX: x, detail: 1 })
    now += wait
    Object.defineProperty(event, 'timeStamp', { value: now })
    document.body.dispatchEvent(event)
    return tapped.mock.calls.length
  }
  expect([tap(1000), tap(150)]).toEqual([1, 2])
  open('/A')
  expect([tap(150), tap(150)]).toEqual([2, 3])
  open('/B')
  expect(tap(150, 90)).toBe(4)
  open('/C')
  expect(tap(400, 90)).toBe(5)
})

// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { useLongPress } from '../gestures/useLongPress'
import { RichTextWithLinks } from './RichTextWithLinks'
import { SearchGroupsField } from './SearchGroupsField'
import { TapHigh } from './TapHigh'

// Unmounts what a test has rendered, or the `screen` queries of the next one would find it too.
afterEach(cleanup)

test('a tap or the Enter key only calls the innermost handler', () => {
  const [outer, inner] = [vi.fn(), vi.fn()]
  render(
    <TapHigh onTap={outer}>
      <TapHigh onTap={inner}>like</TapHigh>
      <TapHigh>text</TapHigh>
    </TapHigh>,
  )
  fireEvent.click(screen.getByText('like'))
  // `fireEvent.keyDown` sends no click after it, as a browser would for a real button, so the
  // second call has to come from a key handler.
  fireEvent.keyDown(screen.getByText('like'), { key: 'Enter' })
  expect([inner.mock.calls.length, outer.mock.calls.length]).toEqual([2, 0])
  // A `TapHigh` without `onTap` must let the tap through to the one around it.
  fireEvent.click(screen.getByText('text'))
  expect(outer).toHaveBeenCalledOnce()
})

test.each([
  ['no link here', ['terms'], []],
  ['terms and privacy, terms.', ['terms', 'privacy'], ['terms', 'privacy', 'terms']],
  ['privacy before terms', ['terms', 'privacy'], ['privacy', 'terms']],
])('the text $0 with links for $1 shows the links $2', (text, words, links) => {
  const tapHandlers = new Map(words.map((word) => [word, vi.fn()]))
  const { container } = render(<RichTextWithLinks text={text} links={tapHandlers} />)
  const buttons = screen.queryAllByRole('button')
  expect(container.textContent).toBe(text)
  expect(buttons.map((button) => button.textContent)).toEqual(links)
  if (buttons[0]) fireEvent.click(buttons[0])
  // In the second row, "terms" is linked twice but shares one handler, and one click gives one
  // call. Without links, `links[0]` is undefined, so the count falls back to 0.
  expect(tapHandlers.get(links[0]!)?.mock.calls.length ?? 0).toBe(links.length ? 1 : 0)
})

test('the search field reports every change, and an empty text when it is cleared', () => {
  const onChanged = vi.fn()
  render(<SearchGroupsField hintText="Search Group" onChanged={onChanged} />)
  const field = screen.getByPlaceholderText('Search Group')
  // The clear button exists only while there is text, which is why it can be found by its role
  // alone below.
  expect(screen.queryByRole('button')).toBeNull()
  for (const value of ['a', 'ab']) fireEvent.change(field, { target: { value } })
  fireEvent.click(screen.getByRole('button'))
  expect(onChanged.mock.calls.flat()).toEqual(['a', 'ab', ''])
  expect(screen.queryByRole('button')).toBeNull()
})

const LongPressRow = ({ open }: { open: () => void }) => (
  <div {...useLongPress(open)}>
    row<a href="#away">the map</a>
  </div>
)

test('a right click or the menu key opens the menu of a long press, but not while a finger is down', () => {
  vi.useFakeTimers()
  const open = vi.fn()
  render(<LongPressRow open={open} />)
  const row = screen.getByText('row')
  // `fireEvent` returns false if a handler called `preventDefault`, so this shows that the
  // browser's own menu stays closed.
  expect(fireEvent.contextMenu(row)).toBe(false)
  expect(open).toHaveBeenCalledOnce()

  // A `MouseEvent` has no `isPrimary`, so it is added by hand to pass for the first finger. As the
  // timers are fake, the long press can't complete before `pointerup`, and the count stays at one.
  fireEvent(row, Object.assign(new MouseEvent('pointerdown', { bubbles: true }), { isPrimary: true }))
  fireEvent.contextMenu(row)
  expect(open).toHaveBeenCalledOnce()
  fireEvent(row, new MouseEvent('pointerup', { bubbles: true }))
  vi.useRealTimers()
})

test('releasing a long press on a link does not open the link', () => {
  vi.useFakeTimers()
  render(<LongPressRow open={() => {}} />)
  const link = screen.getByText('the map')
  fireEvent(link, Object.assign(new MouseEvent('pointerdown', { bubbles: true }), { isPrimary: true }))
  // Longer than the long press delay
  vi.advanceTimersByTime(500)
  fireEvent(link, new MouseEvent('pointerup', { bubbles: true }))
  // False means that the click was cancelled, so the browser doesn't follow the link.
  expect(fireEvent.click(link)).toBe(false)
  vi.useRealTimers()
})

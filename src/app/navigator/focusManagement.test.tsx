// @vitest-environment jsdom
import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { NavigatorView } from './NavigatorView'

const home = page('/Home', () => () => <input />)
const pop = () => navigator.pop()
const dialog = page(
  '/Ask',
  () => () => (
    <button type="button" onClick={pop}>
      OK
    </button>
  ),
  { kind: 'dialog' },
)

test('closing a dialog restores the focus after keyboard input, but not after a touch', () => {
  render(<NavigatorView />)
  act(() => home.openReplacingAll())
  const field = screen.getByRole('textbox')
  // Enter marks the input as coming from a keyboard, so each run starts alike, whatever the one
  // before left in `lastInput`. `pressButton` can change that before the dialog closes. The click
  // itself can't: `fireEvent` sends untrusted events, which the listener ignores.
  const focusAfter = (pressButton: (button: Element) => void) => {
    field.focus()
    fireEvent.keyDown(field, { key: 'Enter' })
    act(() => void dialog.open())
    // A closing dialog stays until its exit animation ends, so an earlier OK button may still
    // exist; the newest is last.
    const button = screen.getAllByText('OK').at(-1)!
    pressButton(button)
    fireEvent.click(button)
    return document.activeElement
  }
  expect(focusAfter(() => {})).toBe(field)
  // A plain event with `pointerType`, the one property that the listener reads.
  const touch = Object.assign(new Event('pointerdown', { bubbles: true }), { pointerType: 'touch' })
  expect(focusAfter((button) => button.dispatchEvent(touch))).not.toBe(field)
})

// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { clipboard } from '../../platform/clipboard/clipboard'
import { CommonInputConfirmDialog } from './CommonInputConfirmDialog'
import { CommonShareToPcWidget } from './CommonShareToPcWidget'
import { ConfirmationDialog } from './ConfirmationDialog'
import { showGenderPicker } from './showGenderPicker'

// Some tests find buttons by their English texts, such as "Done" and "Share", so these have to be
// loaded first.
beforeAll(() => S.load('en'))
// Without this, `getByRole('textbox')` and the like could also find elements that an earlier test
// rendered.
afterEach(cleanup)

test('while a confirmation is loading, taps on its buttons and outside of it have no effect', () => {
  // Tells the two kinds of taps apart: the buttons call `onButtonTap`, which closes nothing, so a
  // call of `pop` comes from the tap outside.
  const pop = vi.spyOn(navigator, 'pop')
  const onButtonTap = vi.fn()
  const dialog = (isLoading: boolean) => (
    <ConfirmationDialog
      title="Join?"
      cancelText="Cancel"
      confirmText="Join"
      onCancel={onButtonTap}
      onConfirm={onButtonTap}
      isLoading={isLoading}
      loadingText="Joining"
      closesOnOutsideTap={!isLoading}
    />
  )
  const { rerender } = render(dialog(true))
  const tapAll = () => {
    // `hidden: true` includes buttons that are hidden from the accessibility tree, which the query
    // would otherwise skip.
    for (const button of screen.getAllByRole('button', { hidden: true })) fireEvent.click(button)
  }
  tapAll()
  expect(screen.getByText('Joining')).toBeTruthy()
  expect([onButtonTap.mock.calls.length, pop.mock.calls.length]).toEqual([0, 0])

  // The counters aren't reset, but they were 0 after the first round. So the two button taps and
  // the one `pop` below belong to this round, in which the same dialog is no longer loading.
  rerender(dialog(false))
  tapAll()
  expect([onButtonTap.mock.calls.length, pop.mock.calls.length]).toEqual([2, 1])
})

test('the input dialog passes on the text without trimming it, but not when Enter only accepts a word', () => {
  // Collects the calls of both `onConfirm` and `onChanged`, in the order in which they happen.
  const texts: string[] = []
  const addText = (text: string) => texts.push(text)
  render(
    <CommonInputConfirmDialog
      title="Remark"
      hint="Name"
      cancelText="Cancel"
      confirmText="OK"
      onCancel={() => {}}
      onConfirm={addText}
      onChanged={addText}
    />,
  )
  fireEvent.click(screen.getByText('OK'))
  fireEvent.change(screen.getByRole('textbox'), { target: { value: ' Ana ' } })
  fireEvent.click(screen.getByText('OK'))
  // On Android, "Done" is pressed during a composition.
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter', keyCode: 13, isComposing: true })
  // Key code 229 means that the input method handles the key. This Enter accepts a word and
  // mustn't confirm, although `key` is the same as above.
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter', keyCode: 229 })
  // The empty text is from "OK" on the untouched field. The three others are from the change, the
  // second "OK" and the Enter with key code 13; the last Enter adds nothing.
  expect(texts).toEqual(['', ' Ana ', ' Ana ', ' Ana '])
})

// The comparison is case-sensitive: "female" matches no option, so the picker falls back to the
// first one, just as it does for an empty value.
test.each([
  ['Female', 'Female'],
  ['female', 'Male'],
  ['', 'Male'],
])('the gender picker for "%s" preselects %s', async (current, preselected) => {
  void navigator.push({ name: '/Profile', kind: 'page', render: () => null })
  // Not awaited here, as the promise is only settled by the tap on "Done" below.
  const picked = showGenderPicker(current)
  // No app is mounted that would show the navigator's routes, so the test renders the top one
  // itself.
  render(navigator.top!.render())
  fireEvent.click(screen.getByText('Done'))
  expect((await picked)?.backendValue).toBe(preselected)
})

// jsdom has no `navigator.share`, so the test needs no setup to get to the fallback.
test('"Share" copies the link if the browser has no share sheet', () => {
  const write = vi.spyOn(clipboard, 'write').mockResolvedValue(true)
  locator.put(AnalyticsManager, () => ({ event() {} }) as unknown as AnalyticsManager)
  const texts = { shareText: 'link', title: 'Desktop', content: '' }
  void CommonShareToPcWidget.show({ ...texts, link: 'link', kind: 'slide' })
  render(navigator.top!.render())
  fireEvent.click(screen.getByText('Share'))
  expect(write).toHaveBeenCalledWith('link')
  // The navigator is shared by the tests of this file, so the dialog is taken off its stack again.
  navigator.pop()
})

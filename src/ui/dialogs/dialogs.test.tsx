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

beforeAll(() => S.load('en'))
afterEach(cleanup)

test('while a confirmation loads, its buttons and the room beside it do not answer', () => {
  const close = vi.spyOn(navigator, 'pop')
  const answer = vi.fn()
  const dialog = (isLoading: boolean) => (
    <ConfirmationDialog
      title="Join?"
      cancelText="Cancel"
      confirmText="Join"
      onCancel={answer}
      onConfirm={answer}
      isLoading={isLoading}
      loadingText="Joining"
      closesOnOutsideTap={!isLoading}
    />
  )
  const { rerender } = render(dialog(true))
  const tapAll = () => {
    for (const button of screen.getAllByRole('button', { hidden: true })) fireEvent.click(button)
  }
  tapAll()
  expect(screen.getByText('Joining')).toBeTruthy()
  expect([answer.mock.calls.length, close.mock.calls.length]).toEqual([0, 0])

  rerender(dialog(false))
  tapAll()
  expect([answer.mock.calls.length, close.mock.calls.length]).toEqual([2, 1])
})

test('the text that was asked for arrives exactly as typed', () => {
  const texts: string[] = []
  const keep = (text: string) => texts.push(text)
  render(
    <CommonInputConfirmDialog
      title="Remark"
      hint="Name"
      cancelText="Cancel"
      confirmText="OK"
      onCancel={() => {}}
      onConfirm={keep}
      onChanged={keep}
    />,
  )
  fireEvent.click(screen.getByText('OK'))
  fireEvent.change(screen.getByRole('textbox'), { target: { value: ' Ana ' } })
  fireEvent.click(screen.getByText('OK'))
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' })
  expect(texts).toEqual(['', ' Ana ', ' Ana ', ' Ana '])
})

test.each([
  ['Female', 'Female'],
  ['female', 'Male'],
  ['', 'Male'],
])('the gender picker opened on "%s" answers %s when nothing is turned', async (current, answer) => {
  void navigator.push({ name: '/Profile', kind: 'page', render: () => null })
  const picked = showGenderPicker(current)
  render(navigator.top!.render())
  fireEvent.click(screen.getByText('Done'))
  expect((await picked)?.api).toBe(answer)
})

test('where the browser has nothing to share with, "Share" copies the link', () => {
  const write = vi.spyOn(clipboard, 'write').mockResolvedValue(true)
  locator.put(AnalyticsManager, () => ({ event() {} }) as unknown as AnalyticsManager)
  const texts = { shareText: 'link', title: 'Desktop', content: '' }
  void CommonShareToPcWidget.show({ ...texts, link: 'link', kind: 'slide' })
  render(navigator.top!.render())
  fireEvent.click(screen.getByText('Share'))
  expect(write).toHaveBeenCalledWith('link')
  navigator.pop()
})

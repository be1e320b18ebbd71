// @vitest-environment jsdom
import { fireEvent, render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { BirthDatePicker } from './BirthDatePicker'

const today = new Date(2030, 4, 5)

test.each([
  ['ignores today’s date if iOS has filled it in', true, '', '2030-05-05', []],
  ['selects another day on iOS', true, '', '2000-01-05', ['2000-01-05']],
  [
    'selects today on iOS if another day was selected before',
    true,
    '2000-01-05',
    '2030-05-05',
    ['2030-05-05'],
  ],
  ['selects today on other systems', false, '', '2030-05-05', ['2030-05-05']],
])('%s', (_, isIOS, date, value, expected) => {
  vi.useFakeTimers({ now: today })
  vi.stubGlobal('CSS', { supports: () => isIOS })
  const selected: string[] = []
  const { container } = render(
    <BirthDatePicker label="" date={date} onSelect={(day) => selected.push(day)} />,
  )
  fireEvent.change(container.querySelector('input')!, { target: { value } })
  vi.runAllTimers()
  expect(selected).toEqual(expected)
})

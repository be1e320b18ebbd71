// @vitest-environment jsdom
import { fireEvent, render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { BirthDatePicker } from './BirthDatePicker'

const today = new Date(2030, 4, 5)

test.each([
  ['an iPhone fills in today by itself', true, '', '2030-05-05', []],
  ['on an iPhone another day is picked', true, '', '2000-01-05', ['2000-01-05']],
  ['on an iPhone today is picked in place of another day', true, '2000-01-05', '2030-05-05', ['2030-05-05']],
  ['elsewhere today is picked', false, '', '2030-05-05', ['2030-05-05']],
])('%s', (_, isOnIPhone, date, value, expected) => {
  vi.useFakeTimers({ now: today })
  vi.stubGlobal('CSS', { supports: () => isOnIPhone })
  const picked: string[] = []
  const { container } = render(<BirthDatePicker label="" date={date} onSelect={(day) => picked.push(day)} />)
  fireEvent.change(container.querySelector('input')!, { target: { value } })
  vi.runAllTimers()
  expect(picked).toEqual(expected)
})

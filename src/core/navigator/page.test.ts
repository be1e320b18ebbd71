// @vitest-environment jsdom
import { isValidElement } from 'react'
import { expect, test } from 'vitest'
import { navigator } from './Navigator'
import { page } from './page'

const View = ({ title }: { title: string }) => title
const shown = () => {
  const element = navigator.top!.render()
  return isValidElement(element) ? [element.type === View, element.props] : element
}

test('opens with what it is handed, and resolves to what it was closed with', async () => {
  const hint = page<{ title: string }, number>('/Hint', () => View, { kind: 'dialog' })
  void page('/Below', () => () => null).open()
  const answer = hint.open({ title: 'Hello' })
  expect([navigator.top, hint.isOpen, shown()]).toMatchObject([
    { name: '/Hint', kind: 'dialog' },
    true,
    [true, { title: 'Hello' }],
  ])
  navigator.pop(7)
  expect([await answer, hint.isOpen]).toEqual([7, false])
})

test('what a finger lies on is drawn, and opened as it is or forgotten', () => {
  const chat = page<{ title: string }>('/Chat', () => View)
  const forget = chat.expect({ title: 'A' })
  const drawn = navigator.expected
  expect([drawn?.name, chat.isOpen]).toEqual(['/Chat', false])
  void chat.open({ title: 'A' })
  forget()
  expect([navigator.top === drawn, navigator.expected]).toEqual([true, undefined])

  const forgetNext = chat.expect({ title: 'B' })
  const next = navigator.expected
  void chat.open({ title: 'C' })
  expect([navigator.top === next, shown()]).toEqual([false, [true, { title: 'C' }]])
  forgetNext()
  expect(navigator.expected).toBeUndefined()
})

test('its code comes once, and again when it did not arrive', async () => {
  const answers = [Promise.reject(new Error('No network')), Promise.resolve(View)]
  const later = page<{ title: string }>('/Later', () => answers.shift()!)
  void later.open({ title: 'A' })
  await Promise.resolve()
  later.preload()
  await new Promise((resolve) => setTimeout(resolve))
  later.openAlone({ title: 'B' })
  expect([answers, navigator.stack.length, shown()]).toEqual([[], 1, [true, { title: 'B' }]])
})

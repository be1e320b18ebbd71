// @vitest-environment jsdom
import { isValidElement } from 'react'
import { expect, test } from 'vitest'
import { navigator } from './Navigator'
import { page } from './page'

const View = ({ title }: { title: string }) => title
const settled = () => new Promise((resolve) => setTimeout(resolve))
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

test('a prepared page is opened as it is, or put away', () => {
  const chat = page<{ title: string }>('/Chat', () => View)
  const putAway = chat.prerender({ title: 'A' })
  const drawn = navigator.prerendered
  expect([drawn?.name, chat.isOpen]).toEqual(['/Chat', false])
  void chat.open({ title: 'A' })
  expect([navigator.top === drawn, navigator.prerendered]).toEqual([true, undefined])

  const putNextAway = chat.prerender({ title: 'B' })
  const next = navigator.prerendered
  putAway()
  void chat.open({ title: 'C' })
  void page<{ title: string }>('/Other', () => View).open({ title: 'B' })
  expect([navigator.prerendered === next, navigator.stack.includes(next!)]).toEqual([true, false])
  putNextAway()
  expect(navigator.prerendered).toBeUndefined()

  chat.prerender({ title: 'D' })
  chat.openReplacingAll({ title: 'E' })
  expect(navigator.prerendered).toBeUndefined()
})

test('its code comes once, and again when it got lost', async () => {
  const answers = [Promise.reject(new Error('No network')), Promise.resolve(View)]
  const later = page<{ title: string }>('/Later', () => answers.shift()!)
  void later.open({ title: 'A' })
  later.prerender({ title: 'B' })
  expect([navigator.prerendered, shown()]).toEqual([undefined, undefined])
  await settled()
  expect(shown).toThrow('No network')
  later.preload()
  await settled()
  expect(shown()).toEqual([true, { title: 'A' }])
  later.openReplacingAll({ title: 'B' })
  expect([answers, navigator.stack.length, shown()]).toEqual([[], 1, [true, { title: 'B' }]])
})

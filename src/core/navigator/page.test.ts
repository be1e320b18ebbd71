// @vitest-environment jsdom
import { isValidElement } from 'react'
import { expect, test } from 'vitest'
import { navigator } from './Navigator'
import { page } from './page'

const View = ({ title }: { title: string }) => title
/**
 * A timer fires only after the pending promise callbacks, so by then a load that has settled is
 * stored as the component or the error.
 */
const waitForCode = () => new Promise((resolve) => setTimeout(resolve))
/**
 * Reduces what the top page renders to comparable values. Undefined, while the code is loading,
 * passes through, and a failed load makes this throw.
 */
const shown = () => {
  const element = navigator.top!.render()
  return isValidElement(element) ? [element.type === View, element.props] : element
}

test('opens with its props and resolves to the result that it was closed with', async () => {
  const hint = page<{ title: string }, number>('/Hint', () => View, { kind: 'dialog' })
  void page('/Below', () => () => null).open()
  const result = hint.open({ title: 'Hello' })
  expect([navigator.top, hint.isOpen, shown()]).toMatchObject([
    { name: '/Hint', kind: 'dialog' },
    true,
    [true, { title: 'Hello' }],
  ])
  navigator.pop(7)
  expect([await result, hint.isOpen]).toEqual([7, false])
})

test('open() reuses a prerendered page only if its name and props match', () => {
  const chat = page<{ title: string }>('/Chat', () => View)
  const discard = chat.prerender({ title: 'A' })
  const prerendered = navigator.prerendered
  expect([prerendered?.name, chat.isOpen]).toEqual(['/Chat', false])
  void chat.open({ title: 'A' })
  expect([navigator.top === prerendered, navigator.prerendered]).toEqual([true, undefined])

  const discardNext = chat.prerender({ title: 'B' })
  const next = navigator.prerendered
  // This belongs to the page with "A", which has been opened since, so it must leave the waiting
  // "B" alone.
  discard()
  // Same name with other props, then the same props under another name: neither may take the
  // waiting page.
  void chat.open({ title: 'C' })
  void page<{ title: string }>('/Other', () => View).open({ title: 'B' })
  expect([navigator.prerendered === next, navigator.stack.includes(next!)]).toEqual([true, false])
  discardNext()
  expect(navigator.prerendered).toBeUndefined()

  chat.prerender({ title: 'D' })
  chat.openReplacingAll({ title: 'E' })
  expect(navigator.prerendered).toBeUndefined()
})

test('loads the code once, and again if loading failed', async () => {
  // One response per expected load. The array must end up empty, which shows that the second one
  // was used too.
  const codeResponses = [Promise.reject(new Error('No network')), Promise.resolve(View)]
  const later = page<{ title: string }>('/Later', () => codeResponses.shift()!)
  void later.open({ title: 'A' })
  later.prerender({ title: 'B' })
  // The second call finds the promise of the first and loads nothing. Without code there is
  // nothing to prerender.
  expect([navigator.prerendered, shown()]).toEqual([undefined, undefined])
  await waitForCode()
  expect(shown).toThrow('No network')
  // A stored error doesn't count as loaded, so this loads again. The open page reads the same box
  // and recovers without being reopened.
  later.preload()
  await waitForCode()
  expect(shown()).toEqual([true, { title: 'A' }])
  later.openReplacingAll({ title: 'B' })
  expect([codeResponses, navigator.stack.length, shown()]).toEqual([[], 1, [true, { title: 'B' }]])
})

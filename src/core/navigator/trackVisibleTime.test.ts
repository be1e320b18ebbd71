// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { navigator, type Route } from './Navigator'
import { onPageHidden } from './trackVisibleTime'

const chat: Route = { name: '/Chat', kind: 'page', render: () => null }

test('pauses media when another page covers it, even one with the same name, but not when its own page closes', () => {
  const pausedPages: string[] = []
  const open = (name: string) => {
    // Both entries come from one route object, so only their identity can tell them apart, not
    // their name.
    void navigator.push(chat)
    onPageHidden(navigator.top, () => pausedPages.push(name))
  }
  open('first')
  open('second')
  expect(pausedPages).toEqual(['first'])
  onPageHidden(navigator.stack[0], () => pausedPages.push('started late'))
  expect(pausedPages).toEqual(['first', 'started late'])
  // The second page is closing and the first comes back into view, so neither callback runs.
  navigator.pop()
  expect(pausedPages).toHaveLength(2)
})

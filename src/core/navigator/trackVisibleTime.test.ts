// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { navigator, type Route } from './Navigator'
import { onPageHidden } from './trackVisibleTime'

const chat: Route = { name: '/Chat', kind: 'page', render: () => null }

test('what plays on a page halts beneath another one, also of the same name, and not while its own is closed', () => {
  const halts: string[] = []
  const open = (name: string) => {
    void navigator.push(chat)
    onPageHidden(navigator.top, () => halts.push(name))
  }
  open('first')
  open('second')
  expect(halts).toEqual(['first'])
  onPageHidden(navigator.stack[0], () => halts.push('began late'))
  expect(halts).toEqual(['first', 'began late'])
  navigator.pop()
  expect(halts).toHaveLength(2)
})

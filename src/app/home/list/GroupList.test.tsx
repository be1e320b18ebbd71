// @vitest-environment jsdom
import { render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { openTestAgora, testConversation } from '../../../im/testing/openTestAgora'
import { S } from '../../../l10n/S'
import { JumpUtils } from '../../../routes/JumpUtils'
import { GroupList } from './GroupList'

test('ignores taps on rows that have just changed places, except by screen readers', async () => {
  // jsdom has no layout and no `ResizeObserver`, so a stub that never reports anything lets the
  // list mount.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
  // jsdom doesn't implement `animate` either, and the list calls it for each row that has moved.
  HTMLElement.prototype.animate = () => ({}) as Animation
  await S.load('en')
  const { agora } = await openTestAgora(['1', '2', '3'].map((id) => testConversation(id)))
  const jump = vi.spyOn(JumpUtils, 'jumpToGroupChat').mockResolvedValue()
  const listOf = (ids: string) => (
    <GroupList agora={agora} groups={[...ids].map((id) => agora.getGroup(id))} />
  )
  const { container, rerender } = render(listOf('123'))
  const tap = (id: string, { detail = 1, delay = 100 } = {}) => {
    const click = new MouseEvent('click', { bubbles: true, detail })
    // `timeStamp` is read-only on events, so an own property hides it. This simulates a tap
    // `delay` ms from now without waiting.
    Object.defineProperty(click, 'timeStamp', { value: performance.now() + delay })
    container.querySelector(`[data-id="${id}"] [role=button]`)!.dispatchEvent(click)
    // Emptying the recorded calls makes each tap return only the chats that it opened itself.
    return jump.mock.calls.splice(0).map(([group]) => group.imGroupId)
  }
  expect(tap('1')).toEqual(['1'])
  rerender(listOf('213'))
  // Rows 1 and 2 have swapped, so taps 100 ms later fall within the 400 ms window. Row 3 kept its
  // place and still opens.
  expect([tap('1'), tap('2'), tap('3')]).toEqual([[], [], ['3']])
  expect(tap('1', { delay: 500 })).toEqual(['1'])
  // Screen readers click with `detail: 0`.
  expect(tap('2', { detail: 0 })).toEqual(['2'])
})

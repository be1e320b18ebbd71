/*
 * Checks which groups `forwardTargets` lists for a user after a series of forwards, and how the
 * string of deleted conversations changes as ids are added and removed.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { signInTestUser } from '../core/testing/signInTestUser'
import { forwardTargets } from './forwardTargets'
import { storedChatListState } from './storedChatListState'

beforeEach(() => signInTestUser('ana'))

test('keeps the ten groups that the user forwards to most', () => {
  vi.useFakeTimers({ now: 0 })
  const forward = (...groups: number[]) => {
    for (const group of groups) {
      // Gives each forward its own time, because the expected order is newest first among groups
      // with equal counts.
      vi.advanceTimersByTime(1)
      forwardTargets.addForwardGroup(`g${group}`, 'ana')
    }
  }
  const ids = () => forwardTargets.forwardList('ana').map(([id]) => id)

  forward(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11)
  expect(ids()).toEqual([11, 10, 9, 8, 7, 6, 5, 4, 3, 2].map((n) => `g${n}`))

  // Now ten groups have two forwards each, so g12 with its single one doesn't enter the list.
  forward(3, 2, 4, 5, 6, 7, 8, 9, 10, 11)
  const before = ids()
  forward(12)
  expect(ids()).toEqual(before)
  expect(forwardTargets.forwardList('ben')).toEqual([])
  vi.useRealTimers()
})

test('remembers deleted conversations until they come back', () => {
  storedChatListState.setDeleteConversation('1001')
  storedChatListState.setDeleteConversation('1002')
  expect(storedChatListState.getDeleteConversation()).toBe('1001,1002')
  storedChatListState.removeDeleteConversationId('1001')
  // '100' is part of '1002' but not a whole id, so nothing changes.
  storedChatListState.removeDeleteConversationId('100')
  expect(storedChatListState.getDeleteConversation()).toBe(',1002')
})

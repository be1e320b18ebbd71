import { expect, test, vi } from 'vitest'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { StorageService } from './StorageService'

const empty = () => new StorageService(new KeyValueStore())

test('keeps the ten groups that the user forwards to most', () => {
  vi.useFakeTimers({ now: 0 })
  const storage = empty()
  const forward = (...groups: number[]) => {
    for (const group of groups) {
      vi.advanceTimersByTime(1)
      storage.addForwardGroup(`g${group}`, 'ana')
    }
  }
  const ids = () => storage.forwardList('ana').map(([id]) => id)

  forward(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11)
  expect(ids()).toEqual([11, 10, 9, 8, 7, 6, 5, 4, 3, 2].map((n) => `g${n}`))

  forward(3, 2, 4, 5, 6, 7, 8, 9, 10, 11)
  const before = ids()
  forward(12)
  expect(ids()).toEqual(before)
  expect(storage.forwardList('ben')).toEqual([])
  vi.useRealTimers()
})

test('remembers deleted conversations until they come back', () => {
  const storage = empty()
  storage.setDeleteConversation('1001')
  storage.setDeleteConversation('1002')
  expect(storage.getDeleteConversation()).toBe('1001,1002')
  storage.removeDeleteConversationId('1001')
  storage.removeDeleteConversationId('1003')
  expect(storage.getDeleteConversation()).toBe(',1002')
})

test('what is missing, empty or damaged reads as the default', () => {
  for (const stored of [undefined, '', 'null', '{"damaged', '7']) {
    const storage = empty()
    for (const key of ['loginData', 'userInfoData', 'UserRemaining', 'roleData', 'userGameCharacter']) {
      if (stored !== undefined) storage.storage.set(key, stored)
    }
    expect(storage.getLoginData()).toEqual({})
    expect(storage.getUserInfoData()).toEqual({})
    expect(storage.getUserRemaining()).toMatchObject({ userPlanName: 'Free', totalCredits: '0' })
    expect(storage.getRoleInfoData().map((role) => role.role_code)).toEqual([
      'group_owner',
      'group_editor',
      'group_viewer',
    ])
    expect(storage.getUserGameCharacter()).toBeUndefined()
  }
})

test('takes the texts of a sign-in reply from numbers too, and a wrong flag for a damaged record', () => {
  const storage = empty()
  storage.setLoginData('{"access_token":"t","user_id":42,"id":"extra"}')
  expect(storage.getLoginData()).toMatchObject({ access_token: 't', user_id: '42' })
  storage.setUserInfoData('{"id":1,"is_active":1}')
  expect(storage.getUserInfoData()).toEqual({ id: '42' })
})

test('the next user finds nothing of the last one', () => {
  const storage = empty()
  storage.setLoginData('{"access_token":"t"}')
  storage.setUserInfoData('{"id":"1"}')
  storage.saveUserRemaining(JSON.stringify({ ...storage.getUserRemaining(), userPlanName: 'Gold' }))
  storage.storage.set('kInvitationCodeRes', '{"code":"secret"}')

  storage.forgetUser()

  expect([storage.getLoginData(), storage.getUserInfoData()]).toEqual([{}, {}])
  expect(storage.getUserRemaining().userPlanName).toBe('Free')
  expect(storage.storage.get('kInvitationCodeRes')).toBeUndefined()
})

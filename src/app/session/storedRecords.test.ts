/*
 * Checks what stored records read as when they are missing or unusable, and after the user data is
 * cleared. Each round starts with a new StorageService in the locator, writes raw strings or uses
 * the setters, and then reads through the storage and the modules for plan, roles, game and chat
 * list. Those modules aren't handed the storage, so it has to be registered before they are used.
 */
import { expect, test } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { availableRoles } from '../../groups/availableRoles'
import { storedChatListState } from '../../im/storedChatListState'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'
import { storedPlanAndCredits } from '../../user/plan/storedPlanAndCredits'
import { storedGameData } from '../../user/storedGameData'

function emptyStorage(): StorageService {
  locator.delete(StorageService)
  return locator.put(StorageService, () => new StorageService(new KeyValueStore()))
}

test('missing, empty and corrupted records read as defaults', () => {
  // Undefined leaves the keys unwritten. '{"damaged' fails to parse, while 'null' and '7' are
  // valid JSON without being objects, so catching parse errors alone would not be enough.
  for (const stored of [undefined, '', 'null', '{"damaged', '7']) {
    const storage = emptyStorage()
    for (const key of ['loginData', 'userInfoData', 'UserRemaining', 'roleData', 'userGameCharacter']) {
      if (stored !== undefined) storage.storage.set(key, stored)
    }
    expect(storage.getLoginData()).toEqual({})
    expect(storage.getUserInfoData()).toEqual({})
    expect(storedPlanAndCredits.getUserRemaining()).toMatchObject({ userPlanName: 'Free', totalCredits: '0' })
    expect(availableRoles.getRoleInfoData().map((role) => role.role_code)).toEqual([
      'group_owner',
      'group_editor',
      'group_viewer',
    ])
    expect(storedGameData.getUserGameCharacter()).toBeUndefined()
  }
})

test('clearing the user data removes the login, profile, plan, invitation code and list of deleted chats', () => {
  const storage = emptyStorage()
  storage.setLoginData('{"access_token":"t"}')
  storage.setUserInfoData('{"id":"1"}')
  // Only the plan name differs from the defaults, so 'Free' at the end shows that 'Gold' was
  // removed.
  storedPlanAndCredits.saveUserRemaining(
    JSON.stringify({ ...storedPlanAndCredits.getUserRemaining(), userPlanName: 'Gold' }),
  )
  storage.storage.set('kInvitationCodeRes', '{"code":"secret"}')
  storedChatListState.setDeleteConversation('1')

  storage.clearUserData()

  expect([storage.getLoginData(), storage.getUserInfoData()]).toEqual([{}, {}])
  expect(storedPlanAndCredits.getUserRemaining().userPlanName).toBe('Free')
  expect(storage.storage.get('kInvitationCodeRes')).toBeUndefined()
  expect(storedChatListState.getDeleteConversation()).toBe('')
})

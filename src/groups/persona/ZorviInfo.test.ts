/*
 * Checks that ZorviInfo keeps the user's typed name apart from names that reach the group from
 * elsewhere, once before anything is typed and once while a save is running. Both tests rename the
 * group object directly, in place of another member.
 */
import { expect, test } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { locator } from '../../core/ServiceLocator'
import { fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupChat } from '../../model/group/GroupChat'
import { updateZorviNicknameAndImg } from '../../model/group/settingCalls'
import { ZorviInfo } from './ZorviInfo'

test('a name that somebody else gives the assistant meanwhile is not taken back', () => {
  signInTestUser('ana')
  const group = new GroupChat('1')
  const info = new ZorviInfo(group)
  group.nameAssistant('Captain', '')
  expect(info.isChanged).toBe(false)
  info.setNickname('Skipper')
  expect(info.isChanged).toBe(true)
})

test('a name that somebody else gives the assistant after the user’s stays', async () => {
  signInTestUser('ana')
  locator.put(AnalyticsManager, () => new AnalyticsManager())
  const group = new GroupChat('1')
  // Runs as the faked reply, so the rename lands after save() has noted the old name and before it
  // would apply 'Captain'.
  const rename = () => {
    group.nameAssistant('Skipper', '')
    return { success: true }
  }
  fakeBackend([updateZorviNicknameAndImg, rename])
  const info = new ZorviInfo(group)
  info.setNickname('Captain')
  expect([await info.save(), group.assistantName]).toEqual([true, 'Skipper'])
})

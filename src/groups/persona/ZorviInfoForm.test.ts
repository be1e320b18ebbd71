import { expect, test } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { locator } from '../../core/ServiceLocator'
import { fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupChat } from '../../model/group/GroupChat'
import { updateAssistantProfile } from '../../model/group/settingCalls'
import { ZorviInfoForm } from './ZorviInfoForm'

test('a name that somebody else gives the assistant meanwhile is not taken back', () => {
  signInTestUser('ana')
  const group = new GroupChat('1')
  const info = new ZorviInfoForm(group)
  group.setAssistantProfile('Captain', '')
  expect(info.hasChanges).toBe(false)
  info.setNickname('Skipper')
  expect(info.hasChanges).toBe(true)
})

test('a name that somebody else gives the assistant after the user’s stays', async () => {
  signInTestUser('ana')
  locator.put(AnalyticsManager, () => new AnalyticsManager())
  const group = new GroupChat('1')
  const rename = () => {
    group.setAssistantProfile('Skipper', '')
    return { success: true }
  }
  fakeBackend([updateAssistantProfile, rename])
  const info = new ZorviInfoForm(group)
  info.setNickname('Captain')
  expect([await info.save(), group.assistantName]).toEqual([true, 'Skipper'])
})

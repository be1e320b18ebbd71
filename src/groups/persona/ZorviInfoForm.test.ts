/*
 * Covers renames by another member, before the user has typed and in the middle of saving. The
 * group object is shared between test and form, so calling setAssistantProfile on it plays the
 * other member.
 */
import { expect, test } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { locator } from '../../core/ServiceLocator'
import { fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupChat } from '../../model/group/GroupChat'
import { updateAssistantProfile } from '../../model/group/settingEndpoints'
import { ZorviInfoForm } from './ZorviInfoForm'

test('a rename by another member doesn’t count as an unsaved change', () => {
  signInTestUser('ana')
  const group = new GroupChat('1')
  const form = new ZorviInfoForm(group)
  group.setAssistantProfile('Captain', '')
  // The field still holds the name noted in the constructor, and the form compares with that one,
  // not with 'Captain'.
  expect(form.hasChanges).toBe(false)
  form.setNickname('Skipper')
  expect(form.hasChanges).toBe(true)
})

test('saving doesn’t overwrite a name that another member has set since', async () => {
  signInTestUser('ana')
  locator.put(AnalyticsManager, () => new AnalyticsManager())
  const group = new GroupChat('1')
  const rename = () => {
    group.setAssistantProfile('Skipper', '')
    return { success: true }
  }
  fakeBackend([updateAssistantProfile, rename])
  const form = new ZorviInfoForm(group)
  form.setNickname('Captain')
  // Saving counts as successful although 'Captain' isn't applied: the group's name changed during
  // the request.
  expect([await form.save(), group.assistantName]).toEqual([true, 'Skipper'])
})

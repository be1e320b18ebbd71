import { expect, test } from 'vitest'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupChat } from '../../model/group/GroupChat'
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

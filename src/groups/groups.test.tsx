import { renderToStaticMarkup } from 'react-dom/server'
import { beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../core/EventBus'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { snackBar } from '../core/feedback/SnackBar'
import { fakeBackend, Refusing } from '../core/testing/fakeBackend'
import { openTestAgora, testConversation } from '../im/testing/openTestAgora'
import { S } from '../l10n/S'
import type { GroupChat } from '../model/group/GroupChat'
import { getGroupId, getGroupInfo } from '../model/group/groupCalls'
import { addMembers } from '../model/group/memberCalls'
import { addPeopleTo } from './createGroup'
import { GroupChatSetLogic } from './settings/GroupChatSetLogic'
import { ShareGroupPage } from './sharing/ShareGroupPage'

let group: GroupChat

beforeEach(async () => {
  await S.load('en')
  const { agora } = await openTestAgora([testConversation('7')])
  group = agora.groupOf('7')
})

test('open pages ask who is in the group as soon as somebody was added', async () => {
  fakeBackend([getGroupId, () => ({ group_id: 'g' })], [addMembers, () => ({})])
  const told = vi.fn()
  const stop = eventBus.on(GroupInfoEvent, told)
  await addPeopleTo(group, [{ registration_credential: 'ben@zorvi.test', auth_type: 'email' }])
  stop()
  expect(told).toHaveBeenCalledWith(expect.objectContaining({ refreshMembers: true }))
})

test('settings that could not be loaded say so, and a group without a code invites nobody', async () => {
  let answer: object = new Refusing()
  fakeBackend([getGroupInfo, () => answer])
  const logic = new GroupChatSetLogic(group)
  const card = () => renderToStaticMarkup(<ShareGroupPage logic={logic} />)
  const show = vi.spyOn(snackBar, 'show')
  await logic.loadInfo()
  expect(show).toHaveBeenCalledWith(expect.objectContaining({ text: S.current.networkConnectionLost }))
  expect(card()).not.toContain(S.current.noInvitations)
  answer = { success: true, data: { name: 'Trip' } }
  await logic.loadInfo()
  expect(card()).toContain(S.current.noInvitations)
  // Who is in the group can still be what is missing.
  await logic.load()
  expect(show).toHaveBeenLastCalledWith(expect.objectContaining({ text: S.current.systemBusyPleaseTryAgain }))
})

/*
 * Checks the selection limit and the member search of `GroupRtcSelectPeopleLogic`, with a spy in
 * place of the snack bar. The contacts controller is registered once, before any logic looks it up
 * in the locator, and both tests share it.
 */
import { expect, test, vi } from 'vitest'
import { snackBar } from '../../core/feedback/SnackBar'
import { locator } from '../../core/ServiceLocator'
import { openTestAgora, testConversation } from '../../im/testing/openTestAgora'
import { S } from '../../l10n/S'
import { GroupChat } from '../../model/group/GroupChat'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { GroupRtcSelectPeopleLogic } from './GroupRtcSelectPeopleLogic'

const contacts = locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())

test('shows the limit when the user selects more members than can join, but allows it', async () => {
  await S.load('en')
  const { agora } = await openTestAgora([testConversation('im1')])
  const show = vi.spyOn(snackBar, 'show').mockReturnValue(undefined)
  const group = agora.getGroup('im1')
  group.members = Array.from({ length: 16 }, (_, index) => ({ id: String(2000 + index), username: 'Ben' }))
  const logic = new GroupRtcSelectPeopleLogic(group)
  // The 15 members from `slice(1)` stay below the limit of 16. The first member, added last,
  // reaches it.
  for (const member of group.members.slice(1)) logic.toggleMember(member)
  expect(show).not.toHaveBeenCalled()
  logic.toggleMember(group.members[0]!)
  expect(show.mock.lastCall?.[0].text).toBe('Up to 16 people can join a voice call.')
  expect(logic.selectedMembers).toHaveLength(16)
})

test.each([
  ['AN', ['Dana', 'Granny']],
  ['greta', ['Granny']],
  ['undefined', []],
])('a search for "%s" finds %j by username or the name that the user has given them', (text, names) => {
  contacts.remarkNames = new Map([['3', 'Granny']])
  const group = new GroupChat('im1')
  // Greta's remark name is Granny, so "AN" finds her by that and "greta" by her username, and both
  // show Granny. The member without a username must not match the text "undefined".
  group.members = [{ id: '2', username: 'Dana' }, { id: '3', username: 'Greta' }, { id: '4' }]
  const logic = new GroupRtcSelectPeopleLogic(group)
  logic.setSearchText(text)
  expect(logic.filteredMembers.map((member) => logic.displayNameOf(member))).toEqual(names)
})

import { renderToStaticMarkup } from 'react-dom/server'
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiProvider } from '../core/ApiProvider'
import { eventBus } from '../core/EventBus'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { snackBar } from '../core/feedback/SnackBar'
import { locator } from '../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { openTestAgora, testConversation, testUserId } from '../im/testing/openTestAgora'
import { S } from '../l10n/S'
import type { GroupChat } from '../model/group/GroupChat'
import { getGroupId, getGroupInfo, getGroupUsers, getPersonaOptions } from '../model/group/groupCalls'
import { addMembers, createGroup, quitGroup } from '../model/group/memberCalls'
import { getGroupFiles, renameGroup } from '../model/group/settingCalls'
import { GroupFilesPreviewSection } from './files/GroupFilesPreviewSection'
import { addMembersToGroup, GroupCreation } from './GroupCreation'
import { GroupChatSetLogic } from './settings/GroupChatSetLogic'
import { ShareGroupPage } from './sharing/ShareGroupPage'

let group: GroupChat

beforeEach(async () => {
  await S.load('en')
  const { agora, client } = await openTestAgora([testConversation('7')])
  client.goOnline()
  group = agora.getGroup('7')
})

test('open pages ask who is in the group as soon as somebody was added', async () => {
  fakeBackend([getGroupId, () => ({ group_id: 'g' })], [addMembers, () => ({})])
  const told = vi.fn()
  const stop = eventBus.on(GroupInfoEvent, told)
  await addMembersToGroup(group, [{ registration_credential: 'ben@zorvi.test', auth_type: 'email' }])
  stop()
  expect(told).toHaveBeenCalledWith(expect.objectContaining({ refreshMembers: true }))
})

test('settings that could not be loaded say so once, and a group without a code invites nobody', async () => {
  let answer: object = new ErrorResponse()
  fakeBackend([getGroupInfo, () => answer])
  const logic = new GroupChatSetLogic(group)
  const card = () => renderToStaticMarkup(<ShareGroupPage logic={logic} />)
  const show = vi.spyOn(snackBar, 'show')
  await logic.load()
  expect(show).toHaveBeenCalledWith(expect.objectContaining({ text: S.current.networkConnectionLost }))
  show.mockClear()
  await logic.load({ isRepeated: true })
  expect(show).not.toHaveBeenCalled()
  expect(card()).not.toContain(S.current.noInvitations)
  answer = { success: true, data: { name: 'Trip' } }
  await logic.loadGroupInfo()
  expect(card()).toContain(S.current.noInvitations)
  // Who is in the group can still be what is missing.
  await logic.load()
  expect(show).toHaveBeenLastCalledWith(expect.objectContaining({ text: S.current.systemBusyPleaseTryAgain }))
})

test('where it is known that there are no files, only their name stands', () => {
  const section = renderToStaticMarkup(<GroupFilesPreviewSection files={[]} onTap={() => {}} />)
  expect(section.replace(/<[^>]*>/g, '')).toBe(S.current.groupFiles)
})

test('a group is made once, however often inviting fails, and only an empty one is left with the attempt', async () => {
  const ben = { id: '2', registration_credential: 'ben@zorvi.test' }
  const members = [{ id: '0' }, { id: testUserId }]
  const invitations = [new ErrorResponse(404), new ErrorResponse(), {}]
  const asked = fakeBackend(
    [createGroup, () => ({ cooperation_group_id: 'g', third_chat_group_id: '7' })],
    [addMembers, () => invitations.shift()!],
    [getGroupUsers, () => ({ users: members })],
    [quitGroup, () => ({})],
  )
  const times = (call: { path: string }) => asked.filter(([path]) => path === call.path).length
  const newGroup = new GroupCreation()
  expect(await newGroup.createWithMembers([ben])).toBeUndefined()
  expect(await newGroup.createWithMembers([ben])).toBeUndefined()
  // The answer was lost, but he has come.
  members.push(ben)
  newGroup.abandon()
  expect(await newGroup.createWithMembers([ben])).toBe(group)
  expect([times(createGroup), times(quitGroup)]).toEqual([1, 0])

  members.pop()
  invitations.push(new ErrorResponse(404))
  await newGroup.createWithMembers([ben])
  newGroup.abandon()
  await vi.waitFor(() => expect(times(quitGroup)).toBe(1))
  expect(group.isLeaving).toBe(true)
})

test('a group of which no answer told is asked for under the same name, which is no other attempt’s', async () => {
  const made = { cooperation_group_id: 'g', third_chat_group_id: '7' }
  // Too busy, the back end says nothing about the first attempt.
  const answers = [new ErrorResponse(), new ErrorResponse(429), made, made, made]
  const asked = fakeBackend([createGroup, () => answers.shift()!], [addMembers, () => ({})])
  const request = vi.spyOn(locator.find(ApiProvider), 'request')
  const newGroup = new GroupCreation()
  for (let time = 0; time < 2; time++) expect(await newGroup.createWithMembers([])).toBeUndefined()
  newGroup.abandon()
  expect(await new GroupCreation().createWithMembers([])).toBe(group)
  expect(asked.map(([path]) => path)).toEqual(
    [createGroup, createGroup, createGroup, addMembers].map(({ path }) => path),
  )
  for (let time = 0; time < 2; time++) expect(await newGroup.createWithMembers([])).toBe(group)
  const asking = request.mock.calls.filter(([, path]) => path === createGroup.path)
  const names = asking.map(([, , , options]) => options?.idempotencyKey)
  expect(names.map((name) => names.indexOf(name))).toEqual([0, 0, 2, 0, 4])
})

test('a group that could not be left at first, and that the user has left since, makes room for a new one', async () => {
  const groups = ['g', 'h'].map((id) => ({ cooperation_group_id: id, third_chat_group_id: '7' }))
  const members = [new ErrorResponse(), new ErrorResponse(404)]
  fakeBackend(
    [createGroup, () => groups.shift()!],
    [addMembers, ({ group_id }) => (group_id === 'h' ? {} : new ErrorResponse(404))],
    [getGroupUsers, () => members.shift()!],
  )
  const newGroup = new GroupCreation()
  for (let time = 0; time < 2; time++) {
    expect(await newGroup.createWithMembers([])).toBeUndefined()
    newGroup.abandon()
  }
  expect(await newGroup.createWithMembers([])).toBe(group)
})

test('whoever leaves while a group is made invites nobody, unless they try again, and holds up no other', async () => {
  let make = (_: object) => {}
  const made = new Promise<object>((resolve) => {
    make = resolve
  })
  const answers = [made, { cooperation_group_id: 'h', third_chat_group_id: '7' }]
  const asked = fakeBackend(
    [createGroup, () => answers.shift()!],
    [addMembers, () => ({})],
    [getGroupUsers, () => ({ users: [{ id: testUserId }] })],
    [quitGroup, () => ({})],
  )
  const newGroup = new GroupCreation()
  const first = newGroup.createWithMembers([])
  newGroup.abandon()
  expect(await new GroupCreation().createWithMembers([])).toBe(group)
  expect(asked.at(-1)).toEqual([addMembers.path, { group_id: 'h', user_infos: [] }])

  make({ cooperation_group_id: 'g', third_chat_group_id: '7' })
  expect(await first).toBeUndefined()
  answers.push({ cooperation_group_id: 'i', third_chat_group_id: '7' })
  expect(await newGroup.createWithMembers([])).toBe(group)
  const invited = asked.filter(([path]) => path === addMembers.path)
  expect(invited.map(([, question]) => question)).toMatchObject([{ group_id: 'h' }, { group_id: 'i' }])
})

test.each([
  ['was lost', new ErrorResponse(), true],
  ['was lost on the way', new ErrorResponse(504), true],
  ['was no', new ErrorResponse(403), false],
  ['was that the back end is too busy', new ErrorResponse(429), false],
  ['was lost, and then that the back end is too busy', [new ErrorResponse(), new ErrorResponse(429)], true],
  ['was lost, and then that they aren’t in the group', [new ErrorResponse(), new ErrorResponse(404)], true],
])('whoever leaves while the answer %s', async (_, answer, isBeingLeft) => {
  const answers = [answer].flat()
  fakeBackend([getGroupId, () => ({ group_id: 'g' })], [quitGroup, () => answers.shift()!])
  while (answers.length > 0) await new GroupChatSetLogic(group).exitGroup()
  expect(group.isLeaving).toBe(isBeingLeft)
})

test('of two who rename a group at a time, the later one wins also with the other', async () => {
  const rename = (newName: string) => () => {
    group.name = newName
    return {}
  }
  fakeBackend([getGroupId, () => ({ group_id: 'g' })], [renameGroup, rename('Later')])
  const logic = new GroupChatSetLogic(group)
  await logic.renameGroup('Earlier')
  expect(group.name).toBe('Later')
  fakeBackend([renameGroup, () => ({})])
  await logic.renameGroup('Last ')
  expect(group.name).toBe('Last')
})

test('settings that are not known offer to try again, until they are', async () => {
  let isOnline = false
  const answered = (answer: object) => () => (isOnline ? answer : new ErrorResponse())
  fakeBackend(
    [getGroupId, answered({ group_id: 'g' })],
    [getGroupUsers, answered({ users: [{ id: '0' }, { id: testUserId }] })],
    [getGroupInfo, answered({ data: {} })],
    [getGroupFiles, answered({ files: [] })],
    [getPersonaOptions, answered({})],
  )
  const logic = new GroupChatSetLogic(group)
  const loading = logic.load()
  expect(logic.hasMissingData).toBe(false)
  await loading
  expect(logic.hasMissingData).toBe(true)
  isOnline = true
  await logic.load()
  expect(logic.hasMissingData).toBe(false)
  // The phone knows it all the next time.
  isOnline = false
  const next = new GroupChatSetLogic(group)
  await next.load()
  expect(next.hasMissingData).toBe(false)
})

/*
 * Checks how groups are created, joined, renamed and left, and how their settings and files
 * appear, above all when requests fail or overlap. Each test that needs the network scripts it
 * with `fakeBackend`, which pairs endpoints with functions that supply the replies. Many replies
 * wait in arrays and are taken with `shift`, so their order must match the order of the requests.
 * The outcome is read from the recorded requests, from spies and from the shared `group`.
 */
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
import { getAssistantPersona, getGroupId, getGroupInfo, getGroupUsers } from '../model/group/groupEndpoints'
import { addGroupMembers, createGroup, quitGroup } from '../model/group/memberEndpoints'
import { getGroupFiles, renameGroup } from '../model/group/settingEndpoints'
import { GroupFilesPreviewSection } from './files/GroupFilesPreviewSection'
import { addMembersToGroup, GroupCreation } from './GroupCreation'
import { GroupChatSetLogic } from './settings/GroupChatSetLogic'
import { ShareGroupPage } from './sharing/ShareGroupPage'

/**
 * Assigned again before each test. Creation replies name the chat group `7`, so `toBe(group)`
 * checks that creating a group ends with this very object.
 */
let group: GroupChat

beforeEach(async () => {
  // Expectations compare with texts from `S.current`, so the language has to be loaded first.
  await S.load('en')
  const { agora, client } = await openTestAgora([testConversation('7')])
  client.goOnline()
  group = agora.getGroup('7')
})

test('tells open pages to refetch the members after some were added', async () => {
  fakeBackend([getGroupId, () => ({ group_id: 'g' })], [addGroupMembers, () => ({})])
  const listener = vi.fn()
  const stop = eventBus.on(GroupInfoEvent, listener)
  await addMembersToGroup(group, [{ registration_credential: 'ben@zorvi.test', auth_type: 'email' }])
  // The bus is shared, so the listener is removed before an expectation can end the test.
  stop()
  expect(listener).toHaveBeenCalledWith(expect.objectContaining({ refreshMembers: true }))
})

test('settings show a loading error, but not again for automatic retries', async () => {
  // An `ErrorResponse` without a status stands for a request that got no response, hence the text
  // about the lost connection below.
  fakeBackend([getGroupInfo, () => new ErrorResponse()])
  const logic = new GroupChatSetLogic(group)
  const showSnackBar = vi.spyOn(snackBar, 'show')
  await logic.load()
  expect(showSnackBar).toHaveBeenCalledWith(
    expect.objectContaining({ text: S.current.networkConnectionLost }),
  )
  // Forgets the first message but keeps the spy, so the last expectation covers the automatic
  // retry alone.
  showSnackBar.mockClear()
  await logic.load({ isAutoRetry: true })
  expect(showSnackBar).not.toHaveBeenCalled()
})

test('the invitation page says if a group has no code', async () => {
  fakeBackend([getGroupInfo, () => ({ success: true, data: { name: 'Trip' } })])
  const logic = new GroupChatSetLogic(group)
  const showSnackBar = vi.spyOn(snackBar, 'show')
  // Static markup doesn't follow later changes, so the page is rendered anew for each check.
  const renderInvitation = () => renderToStaticMarkup(<ShareGroupPage logic={logic} />)
  // Until the group's data is there, the page must not claim that no code exists.
  expect(renderInvitation()).not.toContain(S.current.noInvitations)
  await logic.loadGroupInfo()
  expect(renderInvitation()).toContain(S.current.noInvitations)
  // Loading the members still fails.
  await logic.load()
  expect(showSnackBar).toHaveBeenLastCalledWith(
    expect.objectContaining({ text: S.current.systemBusyPleaseTryAgain }),
  )
})

test('shows only the heading of the files section if the group has no files', () => {
  const section = renderToStaticMarkup(<GroupFilesPreviewSection files={[]} onTap={() => {}} />)
  // Without the tags only the visible text is left. A placeholder such as "…" or the text about
  // missing files would make it differ from the heading.
  expect(section.replace(/<[^>]*>/g, '')).toBe(S.current.groupFiles)
})

test('creates a group only once if inviting fails, and leaves it on giving up only if it is empty', async () => {
  const ben = { id: '2', registration_credential: 'ben@zorvi.test' }
  const members = [{ id: '0' }, { id: testUserId }]
  // One reply for each of the first three attempts: refused, unanswered, successful.
  const invitations = [new ErrorResponse(404), new ErrorResponse(), {}]
  const requests = fakeBackend(
    [createGroup, () => ({ cooperation_group_id: 'g', third_chat_group_id: '7' })],
    [addGroupMembers, () => invitations.shift()!],
    [getGroupUsers, () => ({ users: members })],
    [quitGroup, () => ({})],
  )
  const countRequests = (endpoint: { path: string }) =>
    requests.filter(([path]) => path === endpoint.path).length
  const newGroup = new GroupCreation()
  expect(await newGroup.createWithMembers([ben])).toBeUndefined()
  expect(await newGroup.createWithMembers([ben])).toBeUndefined()
  // The response got lost, but Ben was added.
  members.push(ben)
  newGroup.abandon()
  // Giving up found Ben among the members, so the group was kept and this retry invites into it.
  expect(await newGroup.createWithMembers([ben])).toBe(group)
  // Three attempts led to one creation, and nobody left the group.
  expect([countRequests(createGroup), countRequests(quitGroup)]).toEqual([1, 0])

  // Now Ben is gone and the invitation is refused. The members left are `0` and the user, which
  // counts as empty, so giving up must leave the group.
  members.pop()
  invitations.push(new ErrorResponse(404))
  await newGroup.createWithMembers([ben])
  newGroup.abandon()
  // `abandon` returns nothing to wait for, so the test polls until the request to leave shows up.
  await vi.waitFor(() => expect(countRequests(quitGroup)).toBe(1))
  expect(group.isLeaving).toBe(true)
})

test('reuses the idempotency key until a final response arrives, but not for other groups', async () => {
  const created = { cooperation_group_id: 'g', third_chat_group_id: '7' }
  // 429 doesn't say whether the first request created the group.
  const responses = [new ErrorResponse(), new ErrorResponse(429), created, created, created]
  const requests = fakeBackend([createGroup, () => responses.shift()!], [addGroupMembers, () => ({})])
  const request = vi.spyOn(locator.find(ApiProvider), 'request')
  const newGroup = new GroupCreation()
  for (let time = 0; time < 2; time++) expect(await newGroup.createWithMembers([])).toBeUndefined()
  newGroup.abandon()
  expect(await new GroupCreation().createWithMembers([])).toBe(group)
  // Giving up added no request of its own, since no group was known to exist. The only invitation
  // belongs to the other creation.
  expect(requests.map(([path]) => path)).toEqual(
    [createGroup, createGroup, createGroup, addGroupMembers].map(({ path }) => path),
  )
  // The first round repeats the creation left open by the 429 and succeeds. The second round
  // therefore starts another group.
  for (let time = 0; time < 2; time++) expect(await newGroup.createWithMembers([])).toBe(group)
  const creations = request.mock.calls.filter(([, path]) => path === createGroup.path)
  const keys = creations.map(([, , , options]) => options?.idempotencyKey)
  // Each key is replaced by the position of its first use. Calls 0, 1 and 3 share the key of
  // `newGroup`, call 2 has that of the other creation, and call 4 has a fresh one because call 3
  // was answered with a group.
  expect(keys.map((key) => keys.indexOf(key))).toEqual([0, 0, 2, 0, 4])
})

test('creates a new group if the user is no longer a member of the one from the failed attempt', async () => {
  const groups = ['g', 'h'].map((id) => ({ cooperation_group_id: id, third_chat_group_id: '7' }))
  // Replies to the member checks after giving up. The first leaves open whether the user is still
  // in `g`, so the group is kept; the 404 settles that they are not, so it is dropped.
  const memberResponses = [new ErrorResponse(), new ErrorResponse(404)]
  fakeBackend(
    [createGroup, () => groups.shift()!],
    [addGroupMembers, ({ group_id }) => (group_id === 'h' ? {} : new ErrorResponse(404))],
    [getGroupUsers, () => memberResponses.shift()!],
  )
  const newGroup = new GroupCreation()
  for (let time = 0; time < 2; time++) {
    expect(await newGroup.createWithMembers([])).toBeUndefined()
    newGroup.abandon()
  }
  expect(await newGroup.createWithMembers([])).toBe(group)
})

test('giving up during creation cancels the invitations, but blocks neither a retry nor another group', async () => {
  // A promise runs its executor at once, so this placeholder is replaced before anything calls it.
  let respondToFirst = (_: object) => {}
  const firstResponse = new Promise<object>((resolve) => {
    respondToFirst = resolve
  })
  const responses = [firstResponse, { cooperation_group_id: 'h', third_chat_group_id: '7' }]
  const requests = fakeBackend(
    [createGroup, () => responses.shift()!],
    [addGroupMembers, () => ({})],
    [getGroupUsers, () => ({ users: [{ id: testUserId }] })],
    [quitGroup, () => ({})],
  )
  const newGroup = new GroupCreation()
  const first = newGroup.createWithMembers([])
  newGroup.abandon()
  // Finishes while the first creation still waits for its reply, which shows that separate
  // creations don't queue behind each other.
  expect(await new GroupCreation().createWithMembers([])).toBe(group)
  expect(requests.at(-1)).toEqual([addGroupMembers.path, { group_id: 'h', user_infos: [] }])

  // The reply comes after the user gave up: `g` exists now, but the attempt must end without a
  // group.
  respondToFirst({ cooperation_group_id: 'g', third_chat_group_id: '7' })
  expect(await first).toBeUndefined()
  responses.push({ cooperation_group_id: 'i', third_chat_group_id: '7' })
  expect(await newGroup.createWithMembers([])).toBe(group)
  const invitations = requests.filter(([path]) => path === addGroupMembers.path)
  // No invitation went to `g`, and the retry used the new group `i`.
  expect(invitations.map(([, body]) => body)).toMatchObject([{ group_id: 'h' }, { group_id: 'i' }])
})

// A lone refusal such as 403 or 429 means that the user is still in the group. No response or a
// 504 leaves it open whether leaving worked, and a later 429 doesn't settle that, so `isLeaving`
// stays true.
test.each([
  ['no response', new ErrorResponse(), true],
  ['504', new ErrorResponse(504), true],
  ['403', new ErrorResponse(403), false],
  ['429', new ErrorResponse(429), false],
  ['no response, then 429', [new ErrorResponse(), new ErrorResponse(429)], true],
  ['no response, then 404', [new ErrorResponse(), new ErrorResponse(404)], true],
])('if leaving a group returns %s, isLeaving becomes $2', async (_, response, isLeaving) => {
  // `flat` turns a single response and a list of them into the same kind of queue, with one
  // attempt to leave for each entry.
  const responses = [response].flat()
  fakeBackend([getGroupId, () => ({ group_id: 'g' })], [quitGroup, () => responses.shift()!])
  while (responses.length > 0) await new GroupChatSetLogic(group).exitGroup()
  expect(group.isLeaving).toBe(isLeaving)
})

test('keeps the name that another member gave the group while the user was renaming it', async () => {
  // Changes the name before the reply arrives, as if another member's change came in while the
  // request was under way.
  const rename = (newName: string) => () => {
    group.name = newName
    return {}
  }
  fakeBackend([getGroupId, () => ({ group_id: 'g' })], [renameGroup, rename('Later')])
  const logic = new GroupChatSetLogic(group)
  await logic.renameGroup('Earlier')
  expect(group.name).toBe('Later')
  fakeBackend([renameGroup, () => ({})])
  // Nobody interferes this time, so the new name is applied, without the space at its end.
  await logic.renameGroup('Last ')
  expect(group.name).toBe('Last')
})

test('group settings have missing data until everything was loaded once', async () => {
  let isOnline = false
  // Checks `isOnline` at each request, so one set of handlers serves both the offline and the
  // online phase.
  const ifOnline = (response: object) => () => (isOnline ? response : new ErrorResponse())
  fakeBackend(
    [getGroupId, ifOnline({ group_id: 'g' })],
    [getGroupUsers, ifOnline({ users: [{ id: '0' }, { id: testUserId }] })],
    [getGroupInfo, ifOnline({ data: {} })],
    [getGroupFiles, ifOnline({ files: [] })],
    [getAssistantPersona, ifOnline({})],
  )
  const logic = new GroupChatSetLogic(group)
  const loading = logic.load()
  // During the first load, data that has yet to arrive doesn't count as missing.
  expect(logic.hasMissingData).toBe(false)
  await loading
  expect(logic.hasMissingData).toBe(true)
  isOnline = true
  await logic.load()
  expect(logic.hasMissingData).toBe(false)
  // The group keeps the data for the next time.
  isOnline = false
  const nextLogic = new GroupChatSetLogic(group)
  await nextLogic.load()
  expect(nextLogic.hasMissingData).toBe(false)
})

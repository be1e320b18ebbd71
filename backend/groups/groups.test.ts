/*
 * Tests the group endpoints through the whole app, by sending requests as several signed-in users
 * and checking statuses, replies and, in one case, the stored groups. The app, the store and the
 * tokens are created once and shared, so the tests run in order and see what earlier ones left
 * behind. Most of them therefore start by making a group of their own. The helpers ask, makeGroup
 * and membersSeenBy cover signing requests, setting up the three roles and reading back who is in
 * a group.
 */
import type { FastifyInstance } from 'fastify'
import { beforeAll, expect, test } from 'vitest'
import { demoPassword } from '../accounts/demoAccounts'
import { createApp } from '../createApp'
import { Store } from '../Store'
import { groupRoles } from '../settings/groupRoles'

let app: FastifyInstance
/**
 * Kept outside the app so that the last test can look at stored groups directly.
 */
const store = new Store()
const tokens: Record<string, string> = {}
beforeAll(async () => {
  app = createApp(store, { skipsDelays: true })
  for (const name of ['ana', 'ben', 'chloe']) {
    const payload = { email: `${name}@zorvi.test`, password: demoPassword }
    const reply = await app.inject({ method: 'POST', url: '/api/auth/token_by_email', payload })
    tokens[name] = reply.json().access_token
  }
})

/**
 * Takes the method and path as one string, such as "POST create_group". A bare path is placed
 * under /api/group_chat/, and one that starts with /api is used as it is. Every reply must have a
 * JSON body, or parsing it fails the test.
 */
async function ask(user: string, endpoint: string, payload?: object) {
  const [method, path] = endpoint.split(' ') as ['GET' | 'POST' | 'PUT', string]
  const headers = { authorization: `Bearer ${tokens[user]}` }
  const url = path.startsWith('/api') ? path : `/api/group_chat/${path}`
  // The payload key is left out entirely when there is none, so GET requests carry no body.
  const reply = await app.inject({ method, url, headers, ...(payload && { payload }) })
  return { status: reply.statusCode, body: reply.json() }
}

const inviteInfo = (name: string, role = groupRoles.editor) => ({
  registration_credential: `${name}@zorvi.test`,
  auth_type: 'email',
  role_id: role.role_id,
})

/** Ana owns the group, Ben is an editor, and Chloe is a viewer. */
async function makeGroup() {
  const groupOptions = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
  const { body } = await ask('ana', 'POST create_group', groupOptions)
  const [id, imId] = [body.cooperation_group_id, body.third_chat_group_id]
  const user_infos = [inviteInfo('ben'), inviteInfo('chloe', groupRoles.viewer)]
  await ask('ana', 'POST add_members', { group_id: id, user_infos })
  return { id, imId }
}
const membersSeenBy = async (user: string, imId: string) => {
  // Somebody who isn't in the group gets a reply without users. The fallback below turns that into
  // an empty list, so a test can expect [] for a person who has left.
  const { body } = await ask(user, `GET group_users?group_id=${imId}`)
  const roleOf = (member: { role_id: string }) =>
    Object.values(groupRoles).find((role) => role.role_id === member.role_id)?.role_code
  return (body.users ?? [])
    .filter((user: { id: string }) => user.id !== '0')
    .map((user: { username: string; role_id: string }) => `${user.username} ${roleOf(user)}`)
}

test.each([
  // action, status for the owner, an editor and a viewer
  ['rename', 200, 200, 403],
  ['invite', 200, 200, 403],
  ['remove an editor', 200, 403, 403],
  ['remove the owner', 403, 403, 403],
  ['name the assistant', 200, 200, 403],
  ['set a trait', 200, 200, 403],
  ['choose a name of their own', 200, 200, 200],
  ['read the files', 200, 200, 200],
])('%s: status %i for the owner, %i for editors, %i for viewers', async (action, ...expectedStatuses) => {
  // Each action gets a fresh group, so a removal or renaming in one row can't influence the next.
  const { id, imId } = await makeGroup()
  const userIds = { ana: '1000000001', ben: '1000000002', chloe: '1000000003' }
  // The actions are functions, so building this object sends nothing, and only the one picked by
  // name runs.
  const attemptAs = (user: keyof typeof userIds) =>
    ({
      rename: () => ask(user, `PUT rename_group/${id}`, { new_name: 'Picnic' }),
      // Ben is a member already. The expected 200 shows that inviting him again isn't an error.
      invite: () => ask(user, 'POST add_members', { group_id: id, user_infos: [inviteInfo('ben')] }),
      'remove an editor': () =>
        ask(user, 'POST delete_members', { group_id: id, user_infos: [inviteInfo('ben')] }),
      'remove the owner': () =>
        ask(user, 'POST delete_members', { group_id: id, user_infos: [inviteInfo('ana')] }),
      'name the assistant': () =>
        ask(user, 'POST update_zorvi_nickname_and_img', { third_chat_group_id: imId, zorvi_nickname: 'Z' }),
      'set a trait': () =>
        ask(user, 'POST set_persona_to_group', { third_group_id: imId, type: 'MBTI', code: 'INTJ' }),
      'choose a name of their own': () =>
        ask(user, 'POST update_group_nickname', {
          group_id: id,
          group_nickname: 'Me',
          user_id: userIds[user],
        }),
      'read the files': () => ask(user, `GET group_files?group_id=${id}`),
    })[action]!()
  // The owner comes last because her attempt to remove Ben succeeds, and he has to be a member
  // still when he makes his own attempt.
  const users = ['chloe', 'ben', 'ana'] as const
  const statuses: number[] = []
  // Adding to the front restores the order of the table. For "remove an editor", Chloe gives
  // [403], Ben makes it [403, 403] and Ana makes it [200, 403, 403].
  for (const user of users) statuses.unshift((await attemptAs(user)).status)
  expect(statuses).toEqual(expectedStatuses)
})

test('a group’s code lets each user join once, until the group is disbanded', async () => {
  const groupOptions = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
  const { body: group } = await ask('ana', 'POST create_group', groupOptions)
  const imId = group.third_chat_group_id
  const { body } = await ask('ana', 'POST get_group_info', { third_chat_group_id: imId })
  const code = body.data.share_code
  const lookUp = () => ask('ben', 'POST get_group_info_by_share_code', { code, code_type: 'share_code' })

  // The group was created without a name, so it is called after its only member until Ben joins.
  expect((await lookUp()).body).toMatchObject({ success: true, is_in_group: false, group_name: 'Ana' })
  // The second round must give the same reply as the first, and the member list further down must
  // still contain Ben just once.
  for (const _ of [1, 2]) {
    const { body } = await ask('ben', 'POST join_group_by_share_code', { group_share_code: code })
    expect(body.data).toEqual({ third_chat_group_id: imId })
  }
  expect((await lookUp()).body).toMatchObject({ is_in_group: true, group_name: 'Ana, Ben' })
  expect(await membersSeenBy('ben', imId)).toEqual(['Ana group_owner', 'Ben group_editor'])

  await ask('ana', `GET quit_group?group_id=${group.cooperation_group_id}`)
  expect(await membersSeenBy('ana', imId)).toEqual([])
  // When the owner leaves, the group lives on and the remaining editor becomes its owner.
  expect(await membersSeenBy('ben', imId)).toEqual(['Ben group_owner'])
  await ask('ben', `GET quit_group?group_id=${group.cooperation_group_id}`)
  // Ben was the last member, so his leaving disbanded the group. Its code is still recognised,
  // unlike the one below that never existed and gets a 404.
  expect((await lookUp()).body).toEqual({ success: false, code: 'missing' })
  const unknown = await ask('ben', 'POST join_group_by_share_code', { group_share_code: 'nobody' })
  expect([unknown.status, unknown.body.message]).toEqual([404, expect.stringContaining('new invitation')])
})

test('a code doesn’t lift the restrictions of removed members or former viewers', async () => {
  const { id, imId } = await makeGroup()
  const { body } = await ask('ana', 'POST get_group_info', { third_chat_group_id: imId })
  const gameOptions = { source: 2, is_pre_existing_artifact: false, cardinality: 1, game_id: 'grey-point' }
  // A game started from the group has a share code of its own, which is a third way in that has to
  // respect the same restrictions.
  const { body: startedGame } = await ask('ana', 'POST create_game_group', {
    ...gameOptions,
    parent_agora_group_id: imId,
  })
  const group_share_code = body.data.share_code
  const joinRequests = [
    ['join_group_by_share_code', { group_share_code }],
    ['join_fan_group', { auth_code: group_share_code }],
    ['join_game_group', { group_share_code: startedGame.game_group_share_code, user_infos: [] }],
  ] as const
  // Tries all three ways one after the other and returns their statuses in the order of
  // joinRequests.
  const tryToJoin = async (user: string) => {
    const statuses: number[] = []
    for (const [endpoint, request] of joinRequests)
      statuses.push((await ask(user, `POST ${endpoint}`, request)).status)
    return statuses
  }

  // Ben is removed by the owner while Chloe leaves by herself. Only the removal blocks the codes.
  await ask('ana', 'POST delete_members', { group_id: id, user_infos: [inviteInfo('ben')] })
  await ask('chloe', `GET quit_group?group_id=${id}`)
  expect([await tryToJoin('ben'), await tryToJoin('chloe')]).toEqual([
    [403, 403, 403],
    [200, 200, 200],
  ])
  // Joining by code made Ben an editor in the test above, but Chloe returns as the viewer she was.
  // Leaving and coming back doesn't raise a role.
  expect(await membersSeenBy('ana', imId)).toEqual(['Ana group_owner', 'Chloe group_viewer'])

  // A new invitation from the owner lifts the block. Ben then leaves by himself, so that the codes
  // are tested again from outside the group.
  await ask('ana', 'POST add_members', { group_id: id, user_infos: [inviteInfo('ben')] })
  await ask('ben', `GET quit_group?group_id=${id}`)
  expect(await tryToJoin('ben')).toEqual([200, 200, 200])
  expect(await membersSeenBy('ana', imId)).toContain('Ben group_editor')
})

// The second name has only characters that show nothing, yet trim() alone wouldn't empty it. The
// third is exactly 100 visible characters in 1100 code units and passes. The fourth has one
// character too many, and the last is a single visible character of 2001 code units.
test.each([
  ['   ', 400],
  ['\u3164\u200b\u0301', 400],
  ['👨‍👩‍👧‍👦'.repeat(100), 200],
  ['x'.repeat(101), 400],
  [`e${'\u0301'.repeat(2000)}`, 400],
])('renames a group to "%s" → %i', async (new_name, expectedStatus) => {
  const { id } = await makeGroup()
  expect((await ask('ana', `PUT rename_group/${id}`, { new_name })).status).toBe(expectedStatus)
})

// Case, spaces and a leading zero of the number don't matter. Parts of an address or number find
// nobody, digits inside an address don't count as a phone number, and Ana doesn't find herself.
test.each([
  ['chl', ['Chloe']],
  ['CH loe', ['Chloe']],
  ['ben@zorvi.test', ['Ben']],
  ['202 555 0102', ['Ben']],
  ['0202 555 0102', ['Ben']],
  ['somebody5550102@zorvi.test', []],
  ['ben@', []],
  ['5550', []],
  ['ana', []],
])('searching for "%s" finds %j', async (query, names) => {
  const { body } = await ask('ana', `GET get_addable_users?user_info=${encodeURIComponent(query)}`)
  expect(body.map((user: { user_name: string }) => user.user_name)).toEqual(names)
})

test('suggests contacts in alphabetical order, then members of shared groups', async () => {
  await makeGroup()
  const addContact = (user: string, target_user_id: string) =>
    ask(user, 'POST set_user_relationship', { target_user_id, relationship_type: 1, option_type: 1 })
  const suggestionsFor = async (user: string, address_book: string[] = []) => {
    const { body } = await ask(user, 'POST check_address_book', { address_book, group_id: '' })
    return body.map((user: { user_name: string }) => user.user_name)
  }
  await addContact('ana', '1000000002')
  // Ben is a contact. Chloe isn't one, but she shares a group with Ana, and her number is in the
  // address book.
  expect(await suggestionsFor('ana', ['+12025550103'])).toEqual(['Ben', 'Chloe'])
  await addContact('ben', '1000000003')
  // Ana would come first in the alphabet, so this order shows that contacts precede members of
  // shared groups. It also shows that Ana's adding Ben didn't make her a contact of his.
  expect(await suggestionsFor('ben')).toEqual(['Chloe', 'Ana'])
})

test('hides other users’ email addresses and phone numbers, except numbers from the user’s phone book', async () => {
  const payload = { email: 'new@zorvi.test' }
  const { json } = await app.inject({ method: 'POST', url: '/dev/google/token', payload })
  const login = await app.inject({
    method: 'POST',
    url: '/api/auth/google/login',
    payload: { token: json().access_token },
  })
  // This account is new and shares no group with anybody, so whatever it learns about Ben comes
  // from the requests below.
  tokens.new = login.json().access_token
  const relationship = { target_user_id: '1000000002', relationship_type: 1, option_type: 1 }
  const suggest = (address_book: string[]) =>
    ask('new', 'POST check_address_book', { address_book, group_id: '' })
  // The elements are awaited in order, so Ben is already a contact when the suggestions are
  // requested at the end.
  const responses = [
    await ask('new', 'POST set_user_relationship', relationship),
    await ask('new', 'GET get_addable_users?user_info=be'),
    await ask('new', 'GET get_addable_users?user_info=2025550102'),
    await ask('new', 'GET get_addable_users?user_info=ben@zorvi.test'),
    await suggest([]),
  ].map(({ body }) => body)
  const registration_credential = responses[0].data.target_user_registration_credential
  expect(responses.slice(1)).toMatchObject(responses.slice(1).map(() => [{ registration_credential }]))
  // The app also searches in this field, so it must not contain anything that users type.
  expect(registration_credential).not.toMatch(/[\p{L}\p{N}\p{P}]/u)
  // The number comes back as the phone book has it. This reply isn't added to responses, because
  // the final check would find the number in it.
  expect((await suggest(['2025550102'])).body).toMatchObject([{ user_phone: '2025550102' }])

  const groupOptions = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
  const { body: group } = await ask('new', 'POST create_group', groupOptions)
  const user_infos = [{ registration_credential, auth_type: 'email', role_id: '' }]
  await ask('new', 'POST add_members', { group_id: group.cooperation_group_id, user_infos })
  const imId = group.third_chat_group_id
  expect(await membersSeenBy('ben', imId)).toContain('Ben group_editor')
  const gameOptions = { ...groupOptions, game_id: 'grey-point', parent_agora_group_id: imId }
  const { body: game } = await ask('ben', 'POST create_game_group', gameOptions)
  await ask('new', 'POST join_game_group', { group_id: game.cooperation_game_group_id, user_infos: [] })
  for (const id of [imId, game.third_chat_group_id]) {
    const { body } = await ask('new', `GET group_users?group_id=${id}`)
    // Makes sure that the lists have entries, since the search for leaked details would also pass
    // on empty ones.
    expect(body.users).toHaveLength(3)
    responses.push(body)
  }
  responses.push((await suggest([])).body)
  // Searches the serialised replies as a whole, so Ben's address or number is found in whichever
  // field it turns up.
  expect(JSON.stringify(responses)).not.toMatch(/ben@|0102/)
})

// Stays last because Ben keeps his new name in the shared store, and the tests above expect "Ben".
test('renaming a user updates generated group names and the list of players in games', async () => {
  const { id, imId } = await makeGroup()
  const gameOptions = { source: 2, is_pre_existing_artifact: false, cardinality: 1, game_id: 'grey-point' }
  const game = await ask('ben', 'POST create_game_group', { ...gameOptions, parent_agora_group_id: imId })
  await ask('ben', 'POST /api/auth/update_user_name', { new_name: 'Benedict' })

  const groups = store.collection<{ name: string; extension: object }>('groups')
  expect(groups.get(id)!.name).toBe('Ana, Benedict, Chloe')
  const { extension } = groups.get(game.body.cooperation_game_group_id)!
  // Ben started the game and nobody else joined, so he is the only player. The game keeps its own
  // copy of usernames, which must change along with the group's name.
  expect(extension).toMatchObject({ game_members_info: [{ username: 'Benedict' }] })
})

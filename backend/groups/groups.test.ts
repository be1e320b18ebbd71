import type { FastifyInstance } from 'fastify'
import { beforeAll, expect, test } from 'vitest'
import { demoPassword } from '../accounts/demoAccounts'
import { createApp } from '../createApp'
import { Store } from '../Store'
import { groupRoles } from '../settings/groupRoles'

let app: FastifyInstance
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

async function ask(person: string, call: string, payload?: object) {
  const [method, path] = call.split(' ') as ['GET' | 'POST' | 'PUT', string]
  const headers = { authorization: `Bearer ${tokens[person]}` }
  const url = path.startsWith('/api') ? path : `/api/group_chat/${path}`
  const reply = await app.inject({ method, url, headers, ...(payload && { payload }) })
  return { status: reply.statusCode, body: reply.json() }
}

const inviteInfo = (name: string, role = groupRoles.editor) => ({
  registration_credential: `${name}@zorvi.test`,
  auth_type: 'email',
  role_id: role.role_id,
})

/** Ana's, with Ben as an editor and Chloe as a viewer. */
async function makeGroup() {
  const question = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
  const { body } = await ask('ana', 'POST create_group', question)
  const [id, imId] = [body.cooperation_group_id, body.third_chat_group_id]
  const user_infos = [inviteInfo('ben'), inviteInfo('chloe', groupRoles.viewer)]
  await ask('ana', 'POST add_members', { group_id: id, user_infos })
  return { id, imId }
}
const membersSeenBy = async (person: string, imId: string) => {
  const { body } = await ask(person, `GET group_users?group_id=${imId}`)
  const roleOf = (user: { role_id: string }) =>
    Object.values(groupRoles).find((role) => role.role_id === user.role_id)?.role_code
  return (body.users ?? [])
    .filter((user: { id: string }) => user.id !== '0')
    .map((user: { username: string; role_id: string }) => `${user.username} ${roleOf(user)}`)
}

test.each([
  // what, and how it is answered to the owner, an editor, a viewer
  ['rename', 200, 200, 403],
  ['invite', 200, 200, 403],
  ['remove an editor', 200, 403, 403],
  ['remove the owner', 403, 403, 403],
  ['name the assistant', 200, 200, 403],
  ['set a trait', 200, 200, 403],
  ['choose a name of their own', 200, 200, 200],
  ['read the files', 200, 200, 200],
])('%s: owner %i, editor %i, viewer %i', async (what, ...expected) => {
  const { id, imId } = await makeGroup()
  const userIds = { ana: '1000000001', ben: '1000000002', chloe: '1000000003' }
  const attempt = (person: keyof typeof userIds) =>
    ({
      rename: () => ask(person, `PUT rename_group/${id}`, { new_name: 'Picnic' }),
      invite: () => ask(person, 'POST add_members', { group_id: id, user_infos: [inviteInfo('ben')] }),
      'remove an editor': () =>
        ask(person, 'POST delete_members', { group_id: id, user_infos: [inviteInfo('ben')] }),
      'remove the owner': () =>
        ask(person, 'POST delete_members', { group_id: id, user_infos: [inviteInfo('ana')] }),
      'name the assistant': () =>
        ask(person, 'POST update_zorvi_nickname_and_img', { third_chat_group_id: imId, zorvi_nickname: 'Z' }),
      'set a trait': () =>
        ask(person, 'POST set_persona_to_group', { third_group_id: imId, type: 'MBTI', code: 'INTJ' }),
      'choose a name of their own': () =>
        ask(person, 'POST update_group_nickname', {
          group_id: id,
          group_nickname: 'Me',
          user_id: userIds[person],
        }),
      'read the files': () => ask(person, `GET group_files?group_id=${id}`),
    })[what]!()
  const people = ['chloe', 'ben', 'ana'] as const
  const statuses: number[] = []
  for (const person of people) statuses.unshift((await attempt(person)).status)
  expect(statuses).toEqual(expected)
})

test('a code leads into the group once, and nowhere when the group is gone', async () => {
  const question = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
  const { body: group } = await ask('ana', 'POST create_group', question)
  const imId = group.third_chat_group_id
  const { body } = await ask('ana', 'POST get_group_info', { third_chat_group_id: imId })
  const code = body.data.share_code
  const lookUp = () => ask('ben', 'POST get_group_info_by_share_code', { code, code_type: 'share_code' })

  expect((await lookUp()).body).toMatchObject({ success: true, is_in_group: false, group_name: 'Ana' })
  for (const _ of [1, 2]) {
    const { body } = await ask('ben', 'POST join_group_by_share_code', { group_share_code: code })
    expect(body.data).toEqual({ third_chat_group_id: imId })
  }
  expect((await lookUp()).body).toMatchObject({ is_in_group: true, group_name: 'Ana, Ben' })
  expect(await membersSeenBy('ben', imId)).toEqual(['Ana group_owner', 'Ben group_editor'])

  await ask('ana', `GET quit_group?group_id=${group.cooperation_group_id}`)
  expect(await membersSeenBy('ana', imId)).toEqual([])
  expect(await membersSeenBy('ben', imId)).toEqual(['Ben group_owner'])
  await ask('ben', `GET quit_group?group_id=${group.cooperation_group_id}`)
  expect((await lookUp()).body).toEqual({ success: false, code: 'missing' })
  const unknown = await ask('ben', 'POST join_group_by_share_code', { group_share_code: 'nobody' })
  expect([unknown.status, unknown.body.message]).toEqual([404, expect.stringContaining('new invitation')])
})

test('a code brings nobody back who was removed, and makes no editor of a viewer', async () => {
  const { id, imId } = await makeGroup()
  const { body } = await ask('ana', 'POST get_group_info', { third_chat_group_id: imId })
  const game = { source: 2, is_pre_existing_artifact: false, cardinality: 1, game_id: 'grey-point' }
  const { body: begun } = await ask('ana', 'POST create_game_group', { ...game, parent_agora_group_id: imId })
  const group_share_code = body.data.share_code
  const ways = [
    ['join_group_by_share_code', { group_share_code }],
    ['join_fan_group', { auth_code: group_share_code }],
    ['join_game_group', { group_share_code: begun.game_group_share_code, user_infos: [] }],
  ] as const
  const enter = async (person: string) => {
    const statuses: number[] = []
    for (const [way, question] of ways) statuses.push((await ask(person, `POST ${way}`, question)).status)
    return statuses
  }

  await ask('ana', 'POST delete_members', { group_id: id, user_infos: [inviteInfo('ben')] })
  await ask('chloe', `GET quit_group?group_id=${id}`)
  expect([await enter('ben'), await enter('chloe')]).toEqual([
    [403, 403, 403],
    [200, 200, 200],
  ])
  expect(await membersSeenBy('ana', imId)).toEqual(['Ana group_owner', 'Chloe group_viewer'])

  await ask('ana', 'POST add_members', { group_id: id, user_infos: [inviteInfo('ben')] })
  await ask('ben', `GET quit_group?group_id=${id}`)
  expect(await enter('ben')).toEqual([200, 200, 200])
  expect(await membersSeenBy('ana', imId)).toContain('Ben group_editor')
})

test.each([
  ['   ', 400],
  ['👨‍👩‍👧‍👦'.repeat(100), 200],
  ['x'.repeat(101), 400],
  [`e${'\u0301'.repeat(2000)}`, 400],
])('a group named "%s" is answered with %i', async (new_name, status) => {
  const { id } = await makeGroup()
  expect((await ask('ana', `PUT rename_group/${id}`, { new_name })).status).toBe(status)
})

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
])('looking for "%s" finds %j', async (words, names) => {
  const { body } = await ask('ana', `GET get_addable_users?user_info=${encodeURIComponent(words)}`)
  expect(body.map((user: { user_name: string }) => user.user_name)).toEqual(names)
})

test('contacts are named first, in the order of their names, then people of shared groups', async () => {
  await makeGroup()
  const befriend = (person: string, target_user_id: string) =>
    ask(person, 'POST set_user_relationship', { target_user_id, relationship_type: 1, option_type: 1 })
  const namesFor = async (person: string, address_book: string[] = []) => {
    const { body } = await ask(person, 'POST check_address_book', { address_book, group_id: '' })
    return body.map((user: { user_name: string }) => user.user_name)
  }
  await befriend('ana', '1000000002')
  expect(await namesFor('ana', ['+12025550103'])).toEqual(['Ben', 'Chloe'])
  await befriend('ben', '1000000003')
  expect(await namesFor('ben')).toEqual(['Chloe', 'Ana'])
})

test('a stranger’s address and number stay with them, and they can be invited all the same', async () => {
  const payload = { email: 'new@zorvi.test' }
  const { json } = await app.inject({ method: 'POST', url: '/dev/google/token', payload })
  const login = await app.inject({
    method: 'POST',
    url: '/api/auth/google/login',
    payload: { token: json().access_token },
  })
  tokens.new = login.json().access_token
  const friend = { target_user_id: '1000000002', relationship_type: 1, option_type: 1 }
  const answers = [
    await ask('new', 'GET get_addable_users?user_info=be'),
    await ask('new', 'POST set_user_relationship', friend),
    await ask('new', 'POST check_address_book', { address_book: [], group_id: '' }),
  ].map(({ body }) => body)
  expect(JSON.stringify(answers)).not.toMatch(/ben@|0102/)

  const { body } = await ask('new', 'GET get_addable_users?user_info=2025550102')
  expect(body).toMatchObject([{ user_phone: '+1 202 555 0102' }])
  const { registration_credential } = body[0]
  // The app looks for what is typed there, too.
  expect(registration_credential).not.toMatch(/[\p{L}\p{N}\p{P}]/u)
  expect(answers).toMatchObject([
    [{ registration_credential }],
    { data: { target_user_registration_credential: registration_credential } },
    [{ registration_credential }],
  ])
  const question = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
  const { body: group } = await ask('new', 'POST create_group', question)
  const user_infos = [{ registration_credential, auth_type: 'email', role_id: '' }]
  await ask('new', 'POST add_members', { group_id: group.cooperation_group_id, user_infos })
  const imId = group.third_chat_group_id
  expect(await membersSeenBy('ben', imId)).toContain('Ben group_editor')

  const toldTo = async (person: string) =>
    JSON.stringify([
      await ask(person, `GET group_users?group_id=${imId}`),
      await ask(person, 'POST check_address_book', { address_book: [], group_id: '' }),
    ])
  expect(await toldTo('new')).not.toMatch(/ben@|0102/)
  // Whoever says something in a group takes part in it, and its members know each other.
  await ask('ben', 'POST create_game_group', {
    ...question,
    game_id: 'grey-point',
    parent_agora_group_id: imId,
  })
  expect((await toldTo('new')).match(/ben@zorvi.test|0102/g)).toHaveLength(5)
})

test('a person’s new name shows where groups and games go by the names of their people', async () => {
  const { id, imId } = await makeGroup()
  const question = { source: 2, is_pre_existing_artifact: false, cardinality: 1, game_id: 'grey-point' }
  const game = await ask('ben', 'POST create_game_group', { ...question, parent_agora_group_id: imId })
  await ask('ben', 'POST /api/auth/update_user_name', { new_name: 'Benedict' })

  const groups = store.collection<{ name: string; extension: object }>('groups')
  expect(groups.get(id)!.name).toBe('Ana, Benedict, Chloe')
  const { extension } = groups.get(game.body.cooperation_game_group_id)!
  expect(extension).toMatchObject({ game_members_info: [{ username: 'Benedict' }] })
})

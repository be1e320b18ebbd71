import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { createApp } from '../createApp'
import { Store } from '../Store'
import { Accounts } from './Accounts'

let app: ReturnType<typeof createApp>
beforeEach(() => {
  app = createApp(new Store(), { skipsDelays: true })
})

async function post(url: string, payload: object, token = '') {
  const headers = { authorization: `Bearer ${token}` }
  const reply = await app.inject({ method: 'POST', url, payload, headers })
  return { status: reply.statusCode, ...reply.json() }
}

async function codeFor(email: string, isRegistry: boolean): Promise<string> {
  const sent = await post('/api/validation/code/send', { email, is_registry: isRegistry })
  expect(sent).toMatchObject({ status: 200, success: true })
  return (await app.inject({ url: '/dev/verification-code', query: { email } })).json().code
}

const getMe = (token: string) =>
  app.inject({ url: '/api/auth/me', headers: { authorization: `Bearer ${token}` } })

test('a new person registers once, with a code that works once', async () => {
  const email = 'dana@zorvi.test'
  const person = { email, password: 'secret-1', verification_code: await codeFor(email, true) }

  expect(await post('/api/auth/register', { ...person, verification_code: '000' })).toMatchObject({
    status: 400,
    detail: 'That code isn’t right. Please check it and try again.',
  })
  const registered = await post('/api/auth/register', person)
  expect(registered).toMatchObject({ status: 201, new_account: true, sign_type: 'sign_up' })
  expect((await getMe(registered.access_token)).json()).toMatchObject({
    id: registered.id,
    email,
    is_active: true,
  })

  expect(await post('/api/auth/register', person)).toMatchObject({ status: 409 })
  expect(await post('/api/validation/code/send', { email, is_registry: true })).toMatchObject({ status: 409 })
})

test('the last of a thousand people in a phone book is found', async () => {
  const email = 'dana@zorvi.test'
  const person = { email, password: 'secret-1', verification_code: await codeFor(email, true) }
  const { access_token } = await post('/api/auth/register', person)
  const address_book = Array.from({ length: 999 }, (_, index) => `+49 30 ${1_000_000 + index}`)
  const question = { address_book: [...address_book, '+12025550102'], group_id: '' }
  expect(await post('/api/group_chat/check_address_book', question, access_token)).toMatchObject({
    0: { user_name: 'Ben' },
  })
})

test('everybody has a face of their own', async () => {
  const accounts = new Accounts(new Store())
  const faces = ['dana@zorvi.test', 'emil@zorvi.test'].map(async (email) => {
    const { statusCode, body } = await app.inject(accounts.create(email, 'secret-1').avatarUrl)
    return statusCode === 200 && body
  })
  const [one, other] = await Promise.all(faces)
  expect(one).toContain('<svg')
  expect(other).toContain('<svg')
  expect(one).not.toBe(other)
})

test('a new password ends every session that the old one began', async () => {
  const email = 'ana@zorvi.test'
  const { access_token } = await post('/api/auth/token_by_email', { email, password: 'zorvi-demo-1' })
  const verification_code = await codeFor(email, false)

  const tooLong = { email, verification_code, new_password: 'x'.repeat(17) }
  expect(await post('/api/auth/update_password', tooLong)).toMatchObject({ status: 400 })
  const change = { email, verification_code, new_password: 'another-1' }
  expect(await post('/api/auth/update_password', change)).toMatchObject({ status: 200 })

  expect((await getMe(access_token)).statusCode).toBe(401)
  expect(await post('/api/auth/token_by_email', { email, password: 'zorvi-demo-1' })).toMatchObject({
    status: 401,
  })
  expect(await post('/api/auth/token_by_email', { email, password: 'another-1' })).toMatchObject({
    status: 200,
  })
})

test('guessing ends soon', async () => {
  const email = 'ben@zorvi.test'
  const guess = () => post('/api/auth/token_by_email', { email, password: 'guess' })
  for (let tries = 0; tries < 10; tries++) expect((await guess()).status).toBe(401)
  expect(await guess()).toMatchObject({ status: 429, detail: expect.stringContaining('wait') })

  const verification_code = await codeFor(email, false)
  const change = { email, new_password: 'another-1' }
  for (let tries = 0; tries < 5; tries++) {
    await post('/api/auth/update_password', { ...change, verification_code: '0' })
  }
  expect(await post('/api/auth/update_password', { ...change, verification_code })).toMatchObject({
    status: 400,
    detail: expect.stringContaining('expired'),
  })

  await post('/api/auth/update_password', { ...change, verification_code: await codeFor(email, false) })
  expect(await guess()).toMatchObject({ status: 401 })
  expect(await post('/api/auth/token_by_email', { email, password: 'another-1' })).toMatchObject({
    status: 200,
  })
})

test('a chosen Google account signs in, once a token, and is made when it is new', async () => {
  const signIn = async (email: string) => {
    const { access_token } = await post('/dev/google/token', { email })
    const first = await post('/api/auth/google/login', { token: access_token })
    expect(await post('/api/auth/google/login', { token: access_token })).toMatchObject({ status: 400 })
    return first
  }
  expect(await signIn('ana@zorvi.test')).toMatchObject({ new_account: false, user_id: '1000000001' })
  expect(await signIn('new@zorvi.test')).toMatchObject({ new_account: true, sign_type: 'sign_up' })
  expect(await signIn('new@zorvi.test')).toMatchObject({ new_account: false })
})

test('people change their own record', async () => {
  const { access_token: token } = await post('/api/auth/token_by_email', {
    email: 'chloe@zorvi.test',
    password: 'zorvi-demo-1',
  })
  await post('/api/auth/update_user_name', { new_name: 'Chloé' }, token)
  await post(
    '/api/auth/update_user_info',
    { user_id: '1000000001', gender: 'Female', birth_date: null },
    token,
  )
  await post('/api/auth/update_user_info', { birth_date: '2000-01-05', gender: null }, token)
  expect((await getMe(token)).json()).toMatchObject({
    id: '1000000003',
    username: 'Chloé',
    gender: 'Female',
    birth_date: '2000-01-05',
  })
  expect(await post('/api/auth/update_user_info', { gender: 'x' }, token)).toMatchObject({ status: 400 })
  expect(await post('/api/group_chat/initialize_user_game_profile', {}, 'foreign')).toMatchObject({
    status: 401,
  })
})

test('a deleted account leaves nothing behind, on the disk neither, and is not back soon', async () => {
  const path = join(mkdtempSync(join(tmpdir(), 'zorvi-')), 'state')
  app = createApp(new Store(path), { skipsDelays: true })
  const login = { email: 'chloe@zorvi.test', password: 'zorvi-demo-1' }
  const { access_token: token } = await post('/api/auth/token_by_email', login)
  await post('/api/auth/set_user_location_nearby', { latitude: 1, longitude: 2, stealth: false }, token)
  const friend = { target_user_id: '1000000001', relationship_type: 1, option_type: 1 }
  await post('/api/group_chat/set_user_relationship', friend, token)
  const traces = () =>
    ['chloe@', '"Chloe"', 'Heist movie', 'latitude'].filter((trace) =>
      readFileSync(path, 'utf8').includes(trace),
    )
  expect(traces()).toHaveLength(4)

  const headers = { authorization: `Bearer ${token}` }
  expect((await app.inject({ method: 'DELETE', url: '/api/auth/me', headers })).statusCode).toBe(200)
  expect(traces()).toEqual([])
  expect(readFileSync(path, 'utf8')).toContain('That rules out my whole list')
  expect((await getMe(token)).statusCode).toBe(401)

  app = createApp(new Store(path), { skipsDelays: true })
  expect(await post('/api/auth/token_by_email', login)).toMatchObject({ status: 401 })
  const wish = { email: login.email, is_registry: true }
  expect(await post('/api/validation/code/send', wish)).toMatchObject({ status: 403 })
})

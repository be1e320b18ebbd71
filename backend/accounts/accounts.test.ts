/*
 * The tests send requests straight into the app with `inject`, without opening a port, and check
 * replies and later requests rather than internals. Each test gets a new app with a new store, so
 * sessions, attempts and changed passwords don't leak into the next one. Demo users such as Ana,
 * Ben and Chloe can sign in from the start. Most tests obtain a token or an emailed code first and
 * pass it on to the request they are about.
 */
import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { clearPushToken } from '../../src/model/pushEndpoints'
import { createApp } from '../createApp'
import { Store } from '../Store'
import { Accounts } from './Accounts'

let app: ReturnType<typeof createApp>
beforeEach(() => {
  app = createApp(new Store(), { skipsDelays: true })
})

/**
 * The body is spread last, so a `status` field in it would replace the HTTP status. If the body is
 * an array, its entries end up under the keys 0, 1 and so on.
 */
async function post(url: string, payload: object, token = '') {
  const headers = { authorization: `Bearer ${token}` }
  const reply = await app.inject({ method: 'POST', url, payload, headers })
  return { status: reply.statusCode, ...reply.json() }
}

/**
 * `isRegistry` is true for signing up, which needs an unknown address, and false for resetting the
 * password of an existing account.
 */
async function requestCode(email: string, isRegistry: boolean): Promise<string> {
  const sent = await post('/api/validation/code/send', { email, is_registry: isRegistry })
  expect(sent).toMatchObject({ status: 200, success: true })
  return (await app.inject({ url: '/dev/verification-code', query: { email } })).json().code
}

const getMe = (token: string) =>
  app.inject({ url: '/api/auth/me', headers: { authorization: `Bearer ${token}` } })

test('registers a user only with the emailed code and an unknown email address', async () => {
  const email = 'dana@zorvi.test'
  const registration = { email, password: 'secret-1', verification_code: await requestCode(email, true) }

  // Codes have six digits, so "000" can't be right by chance. One miss leaves the code valid for
  // the registration below.
  expect(await post('/api/auth/register', { ...registration, verification_code: '000' })).toMatchObject({
    status: 400,
    detail: 'That code isn’t right. Please check it and try again.',
  })
  const registered = await post('/api/auth/register', registration)
  expect(registered).toMatchObject({ status: 201, new_account: true, sign_type: 'sign_up' })
  expect((await getMe(registered.access_token)).json()).toMatchObject({
    id: registered.id,
    email,
    is_active: true,
  })

  // The code was used up by the first registration. The reply is still 409 rather than 400, so the
  // address has to be checked before the code.
  expect(await post('/api/auth/register', registration)).toMatchObject({ status: 409 })
  expect(await post('/api/validation/code/send', { email, is_registry: true })).toMatchObject({ status: 409 })
})

test('finds a user who is last in an address book with 1000 numbers', async () => {
  const email = 'dana@zorvi.test'
  const registration = { email, password: 'secret-1', verification_code: await requestCode(email, true) }
  const { access_token } = await post('/api/auth/register', registration)
  const address_book = Array.from({ length: 999 }, (_, index) => `+49 30 ${1_000_000 + index}`)
  // The number that belongs to a user comes after 999 others, so a lookup that stops early would
  // miss it.
  const request = { address_book: [...address_book, '+12025550102'], group_id: '' }
  expect(await post('/api/group_chat/check_address_book', request, access_token)).toMatchObject({
    0: { user_name: 'Ben' },
  })
})

test('gives each user a different default avatar', async () => {
  // These accounts live in a store of their own, which the app doesn't know. It has to serve each
  // avatar from the URL alone.
  const accounts = new Accounts(new Store())
  const avatars = ['dana@zorvi.test', 'emil@zorvi.test'].map(async (email) => {
    const { statusCode, body } = await app.inject(accounts.create(email, 'secret-1').avatarUrl)
    return statusCode === 200 && body
  })
  const [firstAvatar, secondAvatar] = await Promise.all(avatars)
  expect(firstAvatar).toContain('<svg')
  expect(secondAvatar).toContain('<svg')
  expect(firstAvatar).not.toBe(secondAvatar)
})

test('a password reset signs the user out everywhere', async () => {
  const email = 'ana@zorvi.test'
  const { access_token } = await post('/api/auth/token_by_email', { email, password: 'zorvi-demo-1' })
  const verification_code = await requestCode(email, false)

  // One character too many. The refusal must come before the code is redeemed, because the next
  // request uses the same code, and each works only once.
  const tooLong = { email, verification_code, new_password: 'x'.repeat(17) }
  expect(await post('/api/auth/update_password', tooLong)).toMatchObject({ status: 400 })
  const change = { email, verification_code, new_password: 'another-1' }
  expect(await post('/api/auth/update_password', change)).toMatchObject({ status: 200 })

  // This token was issued before the reset, which deletes all sessions of the user.
  expect((await getMe(access_token)).statusCode).toBe(401)
  expect(await post('/api/auth/token_by_email', { email, password: 'zorvi-demo-1' })).toMatchObject({
    status: 401,
  })
  expect(await post('/api/auth/token_by_email', { email, password: 'another-1' })).toMatchObject({
    status: 200,
  })
})

test('a session ends when the user signs out or signs in again', async () => {
  const signIn = async () =>
    (await post('/api/auth/token_by_email', { email: 'ana@zorvi.test', password: 'zorvi-demo-1' }))
      .access_token as string
  // The elements are awaited in order, so the second sign-in ends the session of the first.
  const [oldPhone, newPhone] = [await signIn(), await signIn()]
  // Clearing the push token is also what ends the session: the same token gets a 401 afterwards.
  const signOut = (token: string) =>
    app.inject({ url: clearPushToken.path, headers: { authorization: `Bearer ${token}` } })
  expect((await signOut(oldPhone)).statusCode).toBe(401)
  expect((await getMe(newPhone)).statusCode).toBe(200)
  expect((await signOut(newPhone)).statusCode).toBe(200)
  expect((await getMe(newPhone)).statusCode).toBe(401)
})

test('limits attempts with wrong passwords and codes until the password is reset', async () => {
  const email = 'ben@zorvi.test'
  const signInWithWrongPassword = () => post('/api/auth/token_by_email', { email, password: 'guess' })
  // Attempts 1 to 10 are checked and fail with 401; the 11th exceeds the limit and gets 429.
  for (let attempt = 0; attempt < 10; attempt++) expect((await signInWithWrongPassword()).status).toBe(401)
  expect(await signInWithWrongPassword()).toMatchObject({
    status: 429,
    detail: expect.stringContaining('wait'),
  })

  const verification_code = await requestCode(email, false)
  const change = { email, new_password: 'another-1' }
  // Five misses use up the code. `redeem` looks at the misses before it compares, so even the
  // right code then counts as expired.
  for (let attempt = 0; attempt < 5; attempt++) {
    await post('/api/auth/update_password', { ...change, verification_code: '0' })
  }
  expect(await post('/api/auth/update_password', { ...change, verification_code })).toMatchObject({
    status: 400,
    detail: expect.stringContaining('expired'),
  })

  // A new code starts with no misses. The reset also lifts the limit on sign-ins, so a wrong
  // password gets 401 again instead of 429.
  await post('/api/auth/update_password', { ...change, verification_code: await requestCode(email, false) })
  expect(await signInWithWrongPassword()).toMatchObject({ status: 401 })
  expect(await post('/api/auth/token_by_email', { email, password: 'another-1' })).toMatchObject({
    status: 200,
  })
})

test('signs in with Google, creating an account for a new user, and accepts each token only once', async () => {
  const signIn = async (email: string) => {
    const { access_token } = await post('/dev/google/token', { email })
    const first = await post('/api/auth/google/login', { token: access_token })
    // The token is sent a second time right away, so every call of `signIn` also checks that it
    // can't be reused.
    expect(await post('/api/auth/google/login', { token: access_token })).toMatchObject({ status: 400 })
    return first
  }
  expect(await signIn('ana@zorvi.test')).toMatchObject({ new_account: false, user_id: '1000000001' })
  expect(await signIn('new@zorvi.test')).toMatchObject({ new_account: true, sign_type: 'sign_up' })
  expect(await signIn('new@zorvi.test')).toMatchObject({ new_account: false })
})

test('users can change their own profile only', async () => {
  const { access_token: token } = await post('/api/auth/token_by_email', {
    email: 'chloe@zorvi.test',
    password: 'zorvi-demo-1',
  })
  // The line break has to become a space, as the name expected below shows.
  await post('/api/auth/update_user_name', { new_name: 'Chloé\nleft' }, token)
  // A blank braille character: it looks empty, but `trim` doesn't remove it.
  const invisibleName = { new_name: '\u2800' }
  expect(await post('/api/auth/update_user_name', invisibleName, token)).toMatchObject({ status: 400 })
  // The id is Ana's, but the token is Chloe's. The gender must end up in Chloe's profile, whatever
  // id the request names.
  await post(
    '/api/auth/update_user_info',
    { user_id: '1000000001', gender: 'Female', birth_date: null },
    token,
  )
  // `null` means no change here: the gender set before has to survive.
  await post('/api/auth/update_user_info', { birth_date: '2000-01-05', gender: null }, token)
  expect((await getMe(token)).json()).toMatchObject({
    id: '1000000003',
    username: 'Chloé left',
    gender: 'Female',
    birth_date: '2000-01-05',
  })
  expect(await post('/api/auth/update_user_info', { gender: 'x' }, token)).toMatchObject({ status: 400 })
  expect(await post('/api/group_chat/initialize_user_game_profile', {}, 'foreign')).toMatchObject({
    status: 401,
  })
})

test('deleting an account removes the user’s data from disk and blocks signing up again for now', async () => {
  const path = join(mkdtempSync(join(tmpdir(), 'zorvi-')), 'state')
  app = createApp(new Store(path), { skipsDelays: true })
  const login = { email: 'chloe@zorvi.test', password: 'zorvi-demo-1' }
  const { access_token: token } = await post('/api/auth/token_by_email', login)
  // Location and relationship put more of Chloe's data on disk, which the deletion then has to
  // find.
  await post('/api/auth/set_user_location_nearby', { latitude: 1, longitude: 2, stealth: false }, token)
  const relationship = { target_user_id: '1000000001', relationship_type: 1, option_type: 1 }
  await post('/api/group_chat/set_user_relationship', relationship, token)
  const findTraces = () =>
    ['chloe@', '"Chloe"', 'Heist movie', 'latitude'].filter((text) =>
      readFileSync(path, 'utf8').includes(text),
    )
  // All four texts must be there first; otherwise, finding none after the deletion would prove
  // nothing.
  expect(findTraces()).toHaveLength(4)

  const headers = { authorization: `Bearer ${token}` }
  expect((await app.inject({ method: 'DELETE', url: '/api/auth/me', headers })).statusCode).toBe(200)
  expect(findTraces()).toEqual([])
  // A text that has to stay, which shows that the deletion doesn't simply empty the file.
  expect(readFileSync(path, 'utf8')).toContain('That rules out my whole list')
  expect((await getMe(token)).statusCode).toBe(401)

  // A second app reads the same file, as after a restart. The demo account must not come back, and
  // the block must still hold. It is stored under a hash of the address, so the address itself
  // needn't remain on disk.
  app = createApp(new Store(path), { skipsDelays: true })
  expect(await post('/api/auth/token_by_email', login)).toMatchObject({ status: 401 })
  const codeRequest = { email: login.email, is_registry: true }
  expect(await post('/api/validation/code/send', codeRequest)).toMatchObject({ status: 403 })
})

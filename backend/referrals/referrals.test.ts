/*
 * Tests invitations through the HTTP API, from sign-in to the resulting credits, logs and
 * statistics. `start` builds an app on a store and returns four signed-in users, whose methods
 * each send a request. Calling it again without a store opens the same file, which is how the
 * first test simulates a restart. A test that needs a clean slate has to pass its own store.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { type Account, Accounts } from '../accounts/Accounts'
import { demoPassword } from '../accounts/demoAccounts'
import { createApp } from '../createApp'
import { Store } from '../Store'

/**
 * Shared by all calls of `start` without an argument, so what one test saves there is visible to
 * later ones.
 */
const path = join(mkdtempSync(join(tmpdir(), 'zorvi-referrals-')), 'state')

async function start(store = new Store(path)) {
  const accounts = new Accounts(store)
  // On a second start with the same file, Dana is already stored and must not be created again.
  if (!accounts.byEmail('dana@zorvi.test')) accounts.create('dana@zorvi.test', demoPassword)
  const app = createApp(store, { skipsDelays: true })
  const signInAs = async (name: string) => {
    const credentials = { email: `${name}@zorvi.test`, password: demoPassword }
    const signedIn = await app.inject({
      method: 'POST',
      url: '/api/auth/token_by_email',
      payload: credentials,
    })
    const headers = { authorization: `Bearer ${signedIn.json().access_token}` }
    const request = async (method: 'GET' | 'POST' | 'DELETE', url: string) => {
      // The back end reads the fields of a POST request from its body, so even a request without
      // fields sends an empty object.
      const reply = await app.inject({ method, url, headers, ...(method === 'POST' && { payload: {} }) })
      // A `status` field in the response replaces the HTTP status. That's why `stat` yields values
      // like "claimable", while `redeem` yields 200 or 404.
      return { status: reply.statusCode, ...reply.json() }
    }
    return {
      code: async () => (await request('POST', '/api/invitation/code')).code as string,
      // Encoding keeps a code like "a/b c" in one path segment, so that it reaches the endpoint
      // and is refused there.
      redeem: (code: string) => request('POST', `/api/invitation/code/${encodeURIComponent(code)}/redeem`),
      stat: () => request('GET', '/api/invitation/stat'),
      log: async () => (await request('GET', '/api/invitation/log?size=10&page=1')).items,
      credits: async () =>
        (await request('GET', "/api/membership/remaining?country_code=''")).remaining.add_credits,
      earned: async () => {
        const { logs } = await request('GET', '/api/membership/usage/logs?size=9&page=0&type=deposit')
        return logs.map((log: { conversation_title: string }) => log.conversation_title)
      },
      leave: () => request('DELETE', '/api/auth/me'),
    }
  }
  // `Promise.all` keeps the order of the names, which the tests rely on when they destructure the
  // users or compare them by index.
  return { store, users: await Promise.all(['ana', 'ben', 'chloe', 'dana'].map(signInAs)) }
}

test('an invitation earns both users credits once, which the inviter keeps when the friend leaves', async () => {
  const { users } = await start()
  const [ana, ben, chloe, dana] = users as TestUsers
  // Taken before any redemption and compared after the restart, so the differences also prove that
  // the credits were saved.
  const before = await Promise.all(users.map((user) => user.credits()))
  const code = await ana.code()

  expect(await ana.redeem(code)).toMatchObject({ status: 200, success: false })
  expect(await ben.redeem('a/b c')).toMatchObject({ status: 404 })
  // Codes are accepted in lower case and with a space in front.
  expect(await ben.redeem(` ${code.toLowerCase()}`)).toMatchObject({ success: true, l1_credits: 50 })
  expect(await ben.redeem(code)).toMatchObject({ success: false })
  // Users can't invite the user who invited them.
  expect(await ana.redeem(await ben.code())).toMatchObject({ success: false })
  // Earns credits on two levels: 50 for Ben, whose code it is, and 10 for Ana, who invited Ben.
  expect(await chloe.redeem(await ben.code())).toMatchObject({ success: true })
  // The second friend earns a bonus.
  expect(await dana.redeem(code)).toMatchObject({ success: true })

  const after = (await start()).users
  const [anaAfterRestart, benAfterRestart] = after as TestUsers
  expect(await anaAfterRestart.code()).toBe(code)
  expect(await anaAfterRestart.stat()).toMatchObject({
    total_invitee_count: 2,
    total_credits_sum: 160,
    status: 'claimable',
  })
  expect(await benAfterRestart.stat()).toMatchObject({ total_invitee_count: 1, status: 'claimed' })
  expect(await anaAfterRestart.log()).toMatchObject([
    { invitee_auth_info: 'dana', layer: 1, credits_gifted: 100 },
    { invitee_auth_info: 'Chloe', layer: 2, credits_gifted: 10 },
    { invitee_auth_info: 'Ben', layer: 1, credits_gifted: 50 },
  ])
  const earnedCredits = after.map(async (user, index) => (await user.credits()) - before[index]!)
  // Ana has 50 for Ben, 10 for Chloe and 100 for Dana. Ben has 50 for redeeming and 50 for Chloe.
  // Chloe and Dana have 50 each for redeeming.
  expect(await Promise.all(earnedCredits)).toEqual([160, 100, 50, 50])

  // Makes sure that the title is there at first, as its absence after Ben leaves would prove
  // nothing otherwise.
  expect(await anaAfterRestart.earned()).toContain('Ben joined')
  await benAfterRestart.leave()
  // Ana keeps the credits for Ben, who still counts for the next bonus.
  expect(await anaAfterRestart.stat()).toMatchObject({ total_invitee_count: 2, total_credits_sum: 160 })
  expect(await anaAfterRestart.log()).toMatchObject([
    { invitee_auth_info: 'dana' },
    { invitee_auth_info: 'Chloe', layer: 2 },
    { invitee_auth_info: '—', credits_gifted: 50 },
  ])
  expect(await anaAfterRestart.earned()).toContain('Friend invitation')
  expect(await anaAfterRestart.earned()).not.toContain('Ben joined')
})

test('earns nothing for users whom a friend had invited earlier', async () => {
  const { users } = await start(new Store())
  const [ana, ben, chloe] = users as TestUsers
  await chloe.redeem(await ben.code())
  // Chloe joined Ben before Ben joined Ana, so Ana gets 50 for Ben alone, without the 10 for a
  // friend's friend.
  const before = await ana.credits()
  await ben.redeem(await ana.code())
  expect((await ana.credits()) - before).toBe(50)
  expect(await ana.stat()).toMatchObject({ total_invitee_count: 1, total_credits_sum: 50 })
  expect(await ana.log()).toMatchObject([{ invitee_auth_info: 'Ben' }])
})

test('users can redeem a code for 30 days after signing up', async () => {
  const { store, users } = await start()
  const [ana] = users as TestUsers
  const accounts = store.collection<Account>('accounts')
  // Backdates Ana's account in the store of the running app. 30 days after January 1 is January
  // 31, the last day expected below.
  accounts.put('1000000001', { ...accounts.get('1000000001')!, createdAt: '2020-01-01T00:00:00Z' })
  expect(await ana.stat()).toMatchObject({ status: 'overdue', last_claim_at: '2020-01-31' })
})

type TestUser = Awaited<ReturnType<typeof start>>['users'][number]
/**
 * The fixed length lets the tests destructure users without checking each for undefined.
 */
type TestUsers = [TestUser, TestUser, TestUser, TestUser]

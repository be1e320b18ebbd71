import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { type Account, Accounts } from '../accounts/Accounts'
import { demoPassword } from '../accounts/demoAccounts'
import { createApp } from '../createApp'
import { Store } from '../Store'

const path = join(mkdtempSync(join(tmpdir(), 'zorvi-referrals-')), 'state')

async function start(store = new Store(path)) {
  const accounts = new Accounts(store)
  if (!accounts.byEmail('dana@zorvi.test')) accounts.create('dana@zorvi.test', demoPassword)
  const app = createApp(store, { skipsDelays: true })
  const as = async (name: string) => {
    const who = { email: `${name}@zorvi.test`, password: demoPassword }
    const signedIn = await app.inject({ method: 'POST', url: '/api/auth/token_by_email', payload: who })
    const headers = { authorization: `Bearer ${signedIn.json().access_token}` }
    const call = async (method: 'GET' | 'POST' | 'DELETE', url: string) => {
      const reply = await app.inject({ method, url, headers, ...(method === 'POST' && { payload: {} }) })
      return { status: reply.statusCode, ...reply.json() }
    }
    return {
      code: async () => (await call('POST', '/api/invitation/code')).code as string,
      redeem: (code: string) => call('POST', `/api/invitation/code/${encodeURIComponent(code)}/redeem`),
      stat: () => call('GET', '/api/invitation/stat'),
      log: async () => (await call('GET', '/api/invitation/log?size=10&page=1')).items,
      credits: async () =>
        (await call('GET', "/api/membership/remaining?country_code=''")).remaining.add_credits,
      earned: async () => {
        const { logs } = await call('GET', '/api/membership/usage/logs?size=9&page=0&type=deposit')
        return logs.map((log: { conversation_title: string }) => log.conversation_title)
      },
      leave: () => call('DELETE', '/api/auth/me'),
    }
  }
  return { store, people: await Promise.all(['ana', 'ben', 'chloe', 'dana'].map(as)) }
}

test('an invitation earns both sides credits, once, also after a restart', async () => {
  const { people } = await start()
  const [ana, ben, chloe, dana] = people as People
  const before = await Promise.all(people.map((person) => person.credits()))
  const code = await ana.code()

  expect(await ana.redeem(code)).toMatchObject({ status: 200, success: false })
  expect(await ben.redeem('a/b c')).toMatchObject({ status: 404 })
  expect(await ben.redeem(` ${code.toLowerCase()}`)).toMatchObject({ success: true, l1_credits: 50 })
  expect(await ben.redeem(code)).toMatchObject({ success: false })
  // Whoever was invited can't invite back.
  expect(await ana.redeem(await ben.code())).toMatchObject({ success: false })
  expect(await chloe.redeem(await ben.code())).toMatchObject({ success: true })
  // The second friend brings more.
  expect(await dana.redeem(code)).toMatchObject({ success: true })

  const after = (await start()).people
  const [again, benAgain] = after as People
  expect(await again.code()).toBe(code)
  expect(await again.stat()).toMatchObject({
    total_invitee_count: 2,
    total_credits_sum: 160,
    status: 'claimable',
  })
  expect(await benAgain.stat()).toMatchObject({ total_invitee_count: 1, status: 'claimed' })
  expect(await again.log()).toMatchObject([
    { invitee_auth_info: 'dana', layer: 1, credits_gifted: 100 },
    { invitee_auth_info: 'Chloe', layer: 2, credits_gifted: 10 },
    { invitee_auth_info: 'Ben', layer: 1, credits_gifted: 50 },
  ])
  const gains = after.map(async (person, index) => (await person.credits()) - before[index]!)
  expect(await Promise.all(gains)).toEqual([160, 100, 50, 50])

  expect(await again.earned()).toContain('Ben joined')
  await benAgain.leave()
  // What he has brought stays, and the next friend is not the second one once more.
  expect(await again.stat()).toMatchObject({ total_invitee_count: 2, total_credits_sum: 160 })
  expect(await again.log()).toMatchObject([
    { invitee_auth_info: 'dana' },
    { invitee_auth_info: 'Chloe', layer: 2 },
    { invitee_auth_info: '—', credits_gifted: 50 },
  ])
  expect(await again.earned()).toContain('Friend invitation')
  expect(await again.earned()).not.toContain('Ben joined')
})

test('a friend’s friend who came before the friend earns nobody anything', async () => {
  const { people } = await start(new Store())
  const [ana, ben, chloe] = people as People
  await chloe.redeem(await ben.code())
  const before = await ana.credits()
  await ben.redeem(await ana.code())
  expect((await ana.credits()) - before).toBe(50)
  expect(await ana.stat()).toMatchObject({ total_invitee_count: 1, total_credits_sum: 50 })
  expect(await ana.log()).toMatchObject([{ invitee_auth_info: 'Ben' }])
})

test('the time to redeem a code runs out', async () => {
  const { store, people } = await start()
  const [ana] = people as People
  const accounts = store.collection<Account>('accounts')
  accounts.put('1000000001', { ...accounts.get('1000000001')!, createdAt: '2020-01-01T00:00:00Z' })
  expect(await ana.stat()).toMatchObject({ status: 'overdue', last_claim_at: '2020-01-31' })
})

type Person = Awaited<ReturnType<typeof start>>['people'][number]
type People = [Person, Person, Person, Person]

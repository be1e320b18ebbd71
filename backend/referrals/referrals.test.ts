import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { Account } from '../accounts/Accounts'
import { createApp } from '../createApp'
import { Store } from '../Store'

const path = join(mkdtempSync(join(tmpdir(), 'zorvi-referrals-')), 'state')

async function start() {
  const store = new Store(path)
  const app = createApp(store, { isHurried: true })
  const as = async (name: string) => {
    const who = { email: `${name}@zorvi.test`, password: 'zorvi-demo-1' }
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
      leave: () => call('DELETE', '/api/auth/me'),
    }
  }
  return { store, people: await Promise.all(['ana', 'ben', 'chloe'].map(as)) }
}

test('an invitation earns both sides credits, once, also after a restart', async () => {
  const { people } = await start()
  const [ana, ben, chloe] = people as [Person, Person, Person]
  const before = await Promise.all(people.map((person) => person.credits()))
  const code = await ana.code()

  expect(await ana.redeem(code)).toMatchObject({ status: 200, success: false })
  expect(await ben.redeem('a/b c')).toMatchObject({ status: 404 })
  expect(await ben.redeem(` ${code.toLowerCase()}`)).toMatchObject({ success: true, l1_credits: 50 })
  expect(await ben.redeem(code)).toMatchObject({ success: false })
  // Whoever was invited can't invite back.
  expect(await ana.redeem(await ben.code())).toMatchObject({ success: false })
  expect(await chloe.redeem(await ben.code())).toMatchObject({ success: true })

  const [again, benAgain, chloeAgain] = (await start()).people as [Person, Person, Person]
  expect(await again.code()).toBe(code)
  expect(await again.stat()).toMatchObject({
    total_invitee_count: 1,
    total_credits_sum: 80,
    status: 'claimable',
  })
  expect(await benAgain.stat()).toMatchObject({ total_invitee_count: 1, status: 'claimed' })
  expect(await again.log()).toMatchObject([
    { invitee_auth_info: 'Chloe', layer: 2, credits_gifted: 10 },
    { invitee_auth_info: 'Ben', layer: 1, credits_gifted: 70 },
  ])
  const after = await Promise.all([again, benAgain, chloeAgain].map((person) => person.credits()))
  expect(after.map((credits, index) => credits - before[index]!)).toEqual([80, 120, 50])

  await benAgain.leave()
  expect(await again.log()).toEqual([])
})

test('the time to redeem a code runs out', async () => {
  const { store, people } = await start()
  const [ana] = people as [Person]
  const accounts = store.collection<Account>('accounts')
  accounts.put('1000000001', { ...accounts.get('1000000001')!, createdAt: '2020-01-01T00:00:00Z' })
  expect(await ana.stat()).toMatchObject({ status: 'overdue', last_claim_at: '2020-01-31' })
})

type Person = Awaited<ReturnType<typeof start>>['people'][number]

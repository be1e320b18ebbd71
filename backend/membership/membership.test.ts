import { afterEach, expect, test, vi } from 'vitest'
import { createApp } from '../createApp'
import { games } from '../games/catalogue'
import { Store } from '../Store'

afterEach(() => vi.useRealTimers())

/** People who are new here, each with a way to ask. */
async function signInUsers(...names: string[]) {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2030-01-31T10:00:00Z') })
  const app = createApp(new Store(), { skipsDelays: true })
  const signIn = async (name: string) => {
    const { access_token: google } = await post('/dev/google/token', { email: `${name}@example.com` })
    const { access_token: token } = await post('/api/auth/google/login', { token: google })
    return async (url: string, payload?: object) => {
      const method = payload ? 'POST' : 'GET'
      const reply = await app.inject({ method, url, payload, headers: { authorization: `Bearer ${token}` } })
      return { ...(reply.body && reply.json()), httpStatus: reply.statusCode }
    }
  }
  const post = async (url: string, payload: object) =>
    (await app.inject({ method: 'POST', url, payload })).json()
  return Promise.all(names.map(signIn))
}
type Ask = Awaited<ReturnType<typeof signInUsers>>[number]

async function pay(
  ask: Ask,
  productId: string,
  { card = 'approves', replaced = undefined as string | undefined, mode = '' } = {},
) {
  const { order_id } = await ask('/api/android/membership/order', {
    type: 'plan',
    plan_id: '101',
    country: 'USA',
    currency: '$5',
  })
  const question = { product_id: productId, account_id: order_id, replaced_token: replaced, mode }
  const { flow } = await ask('/dev/store/flows', question)
  const answers = [
    await ask(`/dev/store/sheet/${flow}/pay`, { card }),
    await ask(`/dev/store/sheet/${flow}/pay`, { card }),
  ]
  const { purchase } = await ask(`/dev/store/flows/${flow}`)
  return { answers, purchase, token: purchase.receipt?.purchaseToken }
}

const verify = async (ask: Ask, token: string) =>
  (
    await ask('/api/android/membership/verify-purchase', {
      purchase_token: token,
      purchase_type: 'subscription',
      country_code: 'USA',
    })
  ).httpStatus

async function balanceOf(ask: Ask) {
  const { remaining, user_plan } = await ask("/api/membership/remaining?country_code=''")
  const { logs } = await ask('/api/membership/usage/logs?size=500&page=0&type=all')
  const sum = logs.reduce(
    (sum: number, { info }: { info: { credits_display: string }[] }) =>
      sum + Number(info[0]!.credits_display),
    0,
  )
  expect(sum).toBe(remaining.credits)
  return { plan: user_plan?.name ?? 'Free', monthly: remaining.monthly_credits }
}

test('a purchase is paid once and granted once, to one person', async () => {
  const [ana, ben] = await signInUsers('ana', 'ben')
  const { answers, token } = await pay(ana!, 'basic_monthly')
  expect(answers.map(({ status }) => status)).toEqual(['purchased', 'purchased'])
  expect((await ana!('/dev/store/purchases')).purchases).toHaveLength(1)

  expect(await verify(ben!, token)).toBe(402)
  expect([await verify(ana!, token), await verify(ana!, token), await verify(ana!, 'invented')]).toEqual([
    200, 200, 402,
  ])
  expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 1500 })
  expect(await balanceOf(ben!)).toEqual({ plan: 'Free', monthly: 0 })
})

test('a declined card buys nothing; a slow one counts once it is through', async () => {
  const [ana] = await signInUsers('ana')
  expect((await pay(ana!, 'plus_monthly', { card: 'declines' })).purchase).toMatchObject({ status: 'error' })
  const { purchase, token } = await pay(ana!, 'plus_monthly', { card: 'slow' })
  expect(purchase.status).toBe('pending')
  expect(await verify(ana!, token)).toBe(402)
  vi.setSystemTime(Date.now() + 5000)
  expect(await verify(ana!, token)).toBe(200)
})

test('an upgrade begins at once and tops the month up, a downgrade waits; each month renews the credits', async () => {
  const [ana] = await signInUsers('ana')
  const basic = await pay(ana!, 'basic_monthly')
  await verify(ana!, basic.token)
  await balanceOf(ana!)
  const plus = await pay(ana!, 'plus_monthly', { replaced: basic.token, mode: 'CHARGE_PRORATED_PRICE' })
  await verify(ana!, plus.token)
  expect(await balanceOf(ana!)).toEqual({ plan: 'Plus', monthly: 6000 })

  const back = await pay(ana!, 'basic_monthly', { replaced: plus.token, mode: 'DEFERRED' })
  await verify(ana!, back.token)
  expect((await balanceOf(ana!)).plan).toBe('Plus')
  const { id } = await ana!('/api/auth/me')
  for (const spent of [0, 10]) {
    if (spent) expect(await startGame(ana!)).toBe('play_now')
    await ana!('/dev/store/subscriptions', { person: id })
    expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 1500 })
  }
})

test('a smaller plan that the app doesn’t tell of leaves the larger one for three days', async () => {
  const [ana] = await signInUsers('ana')
  vi.setSystemTime(new Date('2030-02-10T10:00:00Z'))
  const plus = await pay(ana!, 'plus_monthly')
  await verify(ana!, plus.token)
  // The first ten are paid by the daily credits.
  for (let games = 0; games < 11; games++) await startGame(ana!)
  const basic = await pay(ana!, 'basic_monthly', { replaced: plus.token, mode: 'DEFERRED' })
  await ana!('/dev/store/subscriptions', { person: (await ana!('/api/auth/me')).id })
  const balances: object[] = []
  for (const day of [12, 14]) {
    vi.setSystemTime(new Date(`2030-02-${day}T10:00:00Z`))
    balances.push(await balanceOf(ana!))
  }
  await verify(ana!, basic.token)
  expect([...balances, await balanceOf(ana!)]).toEqual([
    { plan: 'Plus', monthly: 5990 },
    { plan: 'Free', monthly: 0 },
    { plan: 'Basic', monthly: 1500 },
  ])
})

test('who buys anew beside a plan that is ending has new credits at once, and the old ones until it ends', async () => {
  const [ana] = await signInUsers('ana')
  const { id } = await ana!('/api/auth/me')
  const monthly = await pay(ana!, 'basic_monthly')
  await verify(ana!, monthly.token)
  await ana!('/dev/store/subscriptions', { person: id, order_id: monthly.purchase.receipt.orderId })
  for (let game = 0; game < 11; game++) await startGame(ana!)
  expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 1490 })

  vi.setSystemTime(new Date('2030-02-14T10:00:00Z'))
  await verify(ana!, (await pay(ana!, 'basic_yearly')).token)
  expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 2990 })
  for (let game = 0; game < 11; game++) await startGame(ana!)
  expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 2980 })
  vi.setSystemTime(new Date('2030-03-01T10:00:00Z'))
  expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 1500 })
})

test('a plan in place of one that hasn’t begun renews its credits each month', async () => {
  const [ana] = await signInUsers('ana')
  const yearly = await pay(ana!, 'plus_yearly')
  await verify(ana!, yearly.token)
  const next = await pay(ana!, 'basic_monthly', { replaced: yearly.token, mode: 'DEFERRED' })
  await verify(ana!, next.token)
  const again = await pay(ana!, 'plus_monthly', { replaced: next.token, mode: 'CHARGE_PRORATED_PRICE' })
  await verify(ana!, again.token)
  const { id } = await ana!('/api/auth/me')
  for (const _ of ['the next month', 'the one after it']) {
    for (let game = 0; game < 11; game++) await startGame(ana!)
    expect((await balanceOf(ana!)).monthly).toBeLessThan(6000)
    await ana!('/dev/store/subscriptions', { person: id })
    expect((await balanceOf(ana!)).monthly).toBe(6000)
  }
})

test('of two purchase sheets that are open one can be paid', async () => {
  const [ana] = await signInUsers('ana')
  const open = async (product_id: string) =>
    (await ana!('/dev/store/flows', { product_id, account_id: 'order' })).flow
  const [one, other] = [await open('plus_monthly'), await open('plus_monthly')]
  const payIn = (flow: string) => ana!(`/dev/store/sheet/${flow}/pay`, { card: 'approves' })
  expect((await payIn(other)).status).toBe('purchased')
  expect((await payIn(one)).httpStatus).toBe(404)
  expect((await payIn(other)).status).toBe('purchased')
  expect((await ana!('/dev/store/purchases')).purchases).toHaveLength(1)
})

/** Begins a game, which costs credits. */
async function startGame(ask: Ask): Promise<string> {
  const answer = await ask('/api/group_chat/create_game_group', {
    source: 2,
    is_pre_existing_artifact: false,
    cardinality: 1,
    game_id: games[0]!.id,
    game_experience: false,
    is_user_profile: true,
  })
  return answer.payment_type
}

test('what costs more than is left is refused, and costs nothing', async () => {
  const [ana] = await signInUsers('ana')
  const answers: string[] = []
  for (let game = 0; game < 32; game++) answers.push(await startGame(ana!))
  expect(answers.slice(-3)).toEqual(['play_now', 'insufficient_points', 'insufficient_points'])
  await balanceOf(ana!)
})

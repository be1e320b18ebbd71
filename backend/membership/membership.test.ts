import { afterEach, expect, test, vi } from 'vitest'
import { createApp } from '../createApp'
import { games } from '../games/catalog'
import { Store } from '../Store'

afterEach(() => vi.useRealTimers())

/** Signs in new users, and returns a function for each that sends their requests. */
async function signInUsers(...names: string[]) {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2030-01-31T10:00:00Z') })
  const app = createApp(new Store(), { skipsDelays: true })
  const signIn = async (name: string) => {
    const { access_token: googleToken } = await post('/dev/google/token', { email: `${name}@example.com` })
    const { access_token: token } = await post('/api/auth/google/login', { token: googleToken })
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

async function buyPlan(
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
  const order = { product_id: productId, account_id: order_id, replaced_token: replaced, mode }
  const { flow } = await ask('/dev/store/flows', order)
  const results = [
    await ask(`/dev/store/sheet/${flow}/pay`, { card }),
    await ask(`/dev/store/sheet/${flow}/pay`, { card }),
  ]
  const { purchase } = await ask(`/dev/store/flows/${flow}`)
  return { results, purchase, token: purchase.receipt?.purchaseToken }
}

const verify = async (ask: Ask, token: string) =>
  (
    await ask('/api/android/membership/verify-purchase', {
      purchase_token: token,
      purchase_type: 'subscription',
      country_code: 'USA',
    })
  ).httpStatus

/** Also checks that the transactions add up to the balance. */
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

/** Moves the user's purchases a month into the past, like the button on `/dev/store`. */
const skipMonth = async (ask: Ask) =>
  ask('/dev/store/subscriptions', { person: (await ask('/api/auth/me')).id })

test('paying twice creates one purchase, which activates a plan for one user only', async () => {
  const [ana, ben] = await signInUsers('ana', 'ben')
  const { results, token } = await buyPlan(ana!, 'basic_monthly')
  expect(results.map(({ status }) => status)).toEqual(['purchased', 'purchased'])
  expect((await ana!('/dev/store/purchases')).purchases).toHaveLength(1)

  expect(await verify(ben!, token)).toBe(402)
  expect([await verify(ana!, token), await verify(ana!, token), await verify(ana!, 'invented')]).toEqual([
    200, 200, 402,
  ])
  expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 1500 })
  expect(await balanceOf(ben!)).toEqual({ plan: 'Free', monthly: 0 })
})

test('activates no plan for a declined card, and for a slow one only after the payment', async () => {
  const [ana] = await signInUsers('ana')
  expect((await buyPlan(ana!, 'plus_monthly', { card: 'declines' })).purchase).toMatchObject({
    status: 'error',
  })
  const { purchase, token } = await buyPlan(ana!, 'plus_monthly', { card: 'slow' })
  expect(purchase.status).toBe('pending')
  expect(await verify(ana!, token)).toBe(402)
  vi.setSystemTime(Date.now() + 5000)
  expect(await verify(ana!, token)).toBe(200)
})

test('upgrades immediately, downgrades at the end of the month, and renews the credits each month', async () => {
  const [ana] = await signInUsers('ana')
  const basic = await buyPlan(ana!, 'basic_monthly')
  await verify(ana!, basic.token)
  await balanceOf(ana!)
  const plus = await buyPlan(ana!, 'plus_monthly', { replaced: basic.token, mode: 'CHARGE_PRORATED_PRICE' })
  await verify(ana!, plus.token)
  expect(await balanceOf(ana!)).toEqual({ plan: 'Plus', monthly: 6000 })

  const downgrade = await buyPlan(ana!, 'basic_monthly', { replaced: plus.token, mode: 'DEFERRED' })
  await verify(ana!, downgrade.token)
  expect((await balanceOf(ana!)).plan).toBe('Plus')
  for (const spentCredits of [0, 10]) {
    if (spentCredits) expect(await startGame(ana!)).toBe('play_now')
    await skipMonth(ana!)
    expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 1500 })
  }
})

test('keeps the old plan for up to three days until the app reports the downgrade', async () => {
  const [ana] = await signInUsers('ana')
  vi.setSystemTime(new Date('2030-02-10T10:00:00Z'))
  const plus = await buyPlan(ana!, 'plus_monthly')
  await verify(ana!, plus.token)
  // The daily credits pay for the first ten.
  for (let game = 0; game < 11; game++) await startGame(ana!)
  const basic = await buyPlan(ana!, 'basic_monthly', { replaced: plus.token, mode: 'DEFERRED' })
  await skipMonth(ana!)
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

test('a new plan adds its credits immediately, and a canceled one keeps its credits until it ends', async () => {
  const [ana] = await signInUsers('ana')
  const { id } = await ana!('/api/auth/me')
  const monthly = await buyPlan(ana!, 'basic_monthly')
  await verify(ana!, monthly.token)
  // Cancel the subscription.
  await ana!('/dev/store/subscriptions', { person: id, order_id: monthly.purchase.receipt.orderId })
  for (let game = 0; game < 11; game++) await startGame(ana!)
  expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 1490 })

  vi.setSystemTime(new Date('2030-02-14T10:00:00Z'))
  await verify(ana!, (await buyPlan(ana!, 'basic_yearly')).token)
  expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 2990 })
  for (let game = 0; game < 11; game++) await startGame(ana!)
  expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 2980 })
  vi.setSystemTime(new Date('2030-03-01T10:00:00Z'))
  expect(await balanceOf(ana!)).toEqual({ plan: 'Basic', monthly: 1500 })
})

test('renews the credits each month after replacing a plan that hasn’t started yet', async () => {
  const [ana] = await signInUsers('ana')
  const yearly = await buyPlan(ana!, 'plus_yearly')
  await verify(ana!, yearly.token)
  const next = await buyPlan(ana!, 'basic_monthly', { replaced: yearly.token, mode: 'DEFERRED' })
  await verify(ana!, next.token)
  const upgrade = await buyPlan(ana!, 'plus_monthly', { replaced: next.token, mode: 'CHARGE_PRORATED_PRICE' })
  await verify(ana!, upgrade.token)
  for (const _ of ['the next month', 'the one after it']) {
    for (let game = 0; game < 11; game++) await startGame(ana!)
    expect((await balanceOf(ana!)).monthly).toBeLessThan(6000)
    await skipMonth(ana!)
    expect((await balanceOf(ana!)).monthly).toBe(6000)
  }
})

test('allows paying in only one of two open purchase sheets', async () => {
  const [ana] = await signInUsers('ana')
  const open = async (product_id: string) =>
    (await ana!('/dev/store/flows', { product_id, account_id: 'order' })).flow
  const [first, second] = [await open('plus_monthly'), await open('plus_monthly')]
  const payFor = (flow: string) => ana!(`/dev/store/sheet/${flow}/pay`, { card: 'approves' })
  expect((await payFor(second)).status).toBe('purchased')
  expect((await payFor(first)).httpStatus).toBe(404)
  expect((await payFor(second)).status).toBe('purchased')
  expect((await ana!('/dev/store/purchases')).purchases).toHaveLength(1)
})

/** Starts a game, which costs credits, and returns the payment type. */
async function startGame(ask: Ask): Promise<string> {
  const response = await ask('/api/group_chat/create_game_group', {
    source: 2,
    is_pre_existing_artifact: false,
    cardinality: 1,
    game_id: games[0]!.id,
    game_experience: false,
    is_user_profile: true,
  })
  return response.payment_type
}

test('refuses a game when there aren’t enough credits, and spends none', async () => {
  const [ana] = await signInUsers('ana')
  const paymentTypes: string[] = []
  for (let game = 0; game < 32; game++) paymentTypes.push(await startGame(ana!))
  expect(paymentTypes.slice(-3)).toEqual(['play_now', 'insufficient_points', 'insufficient_points'])
  const { remaining } = await ana!("/api/membership/remaining?country_code=''")
  expect(remaining.credits).toBe(0)
  await balanceOf(ana!)
})

import { readFileSync } from 'node:fs'
import type { FastifyRequest } from 'fastify'
import { call, optional } from '../../src/core/api/call'
import { listOf, text } from '../../src/core/json/Codec'
import type { Backend } from '../Backend'
import { languageOf, pageIn, textIn } from '../inLanguage'
import { type Plan, planOf } from '../membership/plans'
import { onlyHere } from '../onlyHere'
import { Refusal } from '../Refusal'
import { serve, serveAnybody } from '../serve'
import { type Card, type Purchase, paidUntil } from './AppStore'
import { countryOf, priceIn } from './prices'

const getAccount = call('GET', '/dev/store/account', {})
const getProducts = call('POST', '/dev/store/products', { ids: listOf(text) })
const getPurchases = call('GET', '/dev/store/purchases', {})
const openSheet = call('POST', '/dev/store/flows', {
  product_id: text,
  account_id: text,
  replaced_token: optional(text),
  mode: optional(text),
})
const getEnd = call('GET', '/dev/store/flows/:flow', { flow: text })
const complete = call('POST', '/dev/store/complete', { purchase_token: text })
const change = call('POST', '/dev/store/subscriptions', { person: text, order_id: optional(text) })
const pay = call('POST', '/dev/store/sheet/:flow/pay', { flow: text, card: text })

const pageParts = {
  'sheet.css': 'text/css',
  'sheet.js': 'text/javascript',
  'subscriptions.js': 'text/javascript',
}

const file = (name: string) => readFileSync(new URL(`./sheet/${name}`, import.meta.url), 'utf8')

/** Stands in for the phone's app store: its products, its purchase sheet, and what people have bought. */
export function storeRoutes(backend: Backend): void {
  const { app, appStore } = backend

  serve(backend, getAccount, (_, __, { request }) => ({ country_code: countryOf(languagesOf(request)) }))

  serve(backend, getProducts, ({ ids }, { id }, { request }) => {
    const isNew = appStore.of(id).length === 0
    const buyer = { isNew, language: languageOf(request.headers), country: countryOf(languagesOf(request)) }
    return { products: ids.flatMap((productId) => productOf(planOf(productId), buyer) ?? []) }
  })

  serve(backend, getPurchases, (_, { id }) => ({ purchases: appStore.owned(id).map(toUpdate) }))

  serve(backend, openSheet, (question, { id: buyerId }, { request }) => {
    const { product_id: productId, account_id: accountId, replaced_token: replacedToken, mode } = question
    if (accountId.length > 100) throw new Refusal(400, 'This isn’t a valid order.')
    if (!planOf(productId)) throw new Refusal(404, 'This plan is no longer available.')
    const owned = appStore.owned(buyerId)
    if (owned.some((purchase) => purchase.productId === productId && !purchase.endsAt)) {
      throw new Refusal(409, 'You already have this plan.')
    }
    const isDeferred = mode === 'DEFERRED'
    const replaced = replacedToken ?? undefined
    const language = languageOf(request.headers)
    const flow = { buyerId, productId, accountId, replacedToken: replaced, isDeferred, language }
    return { flow: appStore.open(flow) }
  })

  serve(backend, getEnd, ({ flow }, { id }) => {
    const purchase = appStore.of(id).find((each) => each.flow === flow)
    if (purchase) return { purchase: toUpdate(purchase) }
    const { productId = '', isDeclined } = appStore.flow(flow) ?? {}
    return { purchase: { status: isDeclined ? 'error' : 'canceled', productId, isUnfinished: false } }
  })

  serve(backend, complete, ({ purchase_token: token }, { id }) => appStore.acknowledge(id, token))

  subscriptionRoutes(backend)

  // The sheet is a page of its own; whoever knows its address is the one who opened it.
  for (const [name, type] of Object.entries(pageParts)) {
    app.get(`/dev/store/${name}`, async (_, reply) => reply.type(type).send(file(name)))
  }
  app.get<{ Params: { flow: string } }>('/dev/store/sheet/:flow', async (request, reply) => {
    const flow = appStore.flow(request.params.flow)
    if (!flow) throw new Refusal(404, 'This purchase has expired. Please start over.')
    const { buyerId, productId, language } = flow
    const isNew = appStore.of(buyerId).length === 0
    const country = countryOf(languagesOf(request))
    const product = productOf(planOf(productId)!, { isNew, language, country })!
    const words: Record<string, string> = { title: product.title, terms: product.description }
    reply.header('Cache-Control', 'no-store')
    return reply
      .type('text/html')
      .send(
        pageIn(language, file('sheet.html')).replace(/\{(\w+)\}/g, (_, name: string) => words[name] ?? ''),
      )
  })

  serveAnybody(backend, pay, ({ flow, card }) => {
    if (!appStore.flow(flow)) throw new Refusal(404, 'This purchase has expired. Please start over.')
    const purchase = appStore.pay(flow, card as Card)
    return { status: purchase ? toUpdate(purchase).status : 'declined' }
  })
}

/** Where the store's own app would be: everybody's subscriptions on this machine, to cancel and to see renewed. */
function subscriptionRoutes(backend: Backend): void {
  const { app, accounts, appStore } = backend

  app.get('/dev/store', async (request, reply) => {
    onlyHere(request)
    const people = accounts.all().flatMap(({ id, username }) => {
      const owned = appStore.owned(id)
      return owned.length ? [section(id, username, owned)] : []
    })
    const list = people.join('') || '<p>No subscriptions yet.</p>'
    return reply.type('text/html').send(file('subscriptions.html').replace('{list}', () => list))
  })

  /** Cancels the order; without one, a month passes for this person. */
  serveAnybody(backend, change, ({ person, order_id: orderId }, { request }) => {
    onlyHere(request)
    const purchase = appStore.of(person).find((each) => each.orderId === orderId)
    if (purchase) appStore.cancel(person, purchase.token)
    else if (!orderId) appStore.letMonthPass(person)
  })
}

function section(id: string, username: string, purchases: readonly Purchase[]): string {
  const rows = purchases.map((purchase) => {
    const day = new Date(paidUntil(purchase)).toDateString()
    const { name } = planOf(purchase.productId)!
    const button = `<button data-person="${id}" data-order="${purchase.orderId}">Cancel</button>`
    return purchase.endsAt
      ? `<p><b>Zorvi ${name}</b> ends on ${day}</p>`
      : `<p><b>Zorvi ${name}</b> renews on ${day} ${button}</p>`
  })
  return `<section><h2>${escaped(username)}</h2>${rows.join('')}<button data-person="${id}">Skip ahead a month</button></section>`
}

const escaped = (name: string) => name.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

const spans: Record<string, string> = { P1M: '{1} a month', P3M: '{1} every 3 months', P1Y: '{1} a year' }

const languagesOf = (request: FastifyRequest) => request.headers['accept-language']

interface Buyer {
  /** Has never had a plan. */
  isNew: boolean
  language: string
  country: string
}

function productOf(plan: Plan | undefined, { isNew, language, country }: Buyer) {
  if (!plan) return undefined
  const billingPeriod = plan.duration === 12 ? 'P1Y' : `P${plan.duration}M`
  const dollars = isNew && plan.firstPrice ? [plan.firstPrice, plan.price] : [plan.price]
  const prices = dollars.map((each) => priceIn(country, language, each))
  const { amount, currency, text: price } = prices[0]!
  const phases = prices.map((each) => ({
    billingPeriod,
    formattedPrice: each.text,
    priceMicros: Math.round(each.amount * 1_000_000),
  }))
  const terms = prices.map((each) => textIn(language, spans[billingPeriod]!, each.text))
  return {
    id: plan.productId,
    price,
    rawPrice: amount,
    currencyCode: currency,
    title: `Zorvi ${plan.name}`,
    description: terms.length > 1 ? textIn(language, '{1} at first, then {2}', ...terms) : terms[0]!,
    offers: [phases],
  }
}

function toUpdate(purchase: Purchase) {
  const { token: purchaseToken, productId, orderId, accountId, decidedAt, isAcknowledged, endsAt } = purchase
  const isPending = decidedAt > Date.now()
  return {
    status: isPending ? 'pending' : 'purchased',
    productId,
    receipt: { purchaseToken, productId, orderId, accountId },
    isUnfinished: !isPending && !isAcknowledged,
    isAutoRenewing: endsAt === undefined,
  }
}

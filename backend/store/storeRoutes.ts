/*
 * Serves a simulated app store over HTTP: prices, checkout, purchases and acknowledgement for the
 * app, and HTML pages for paying and for managing subscriptions. Starting a checkout returns a
 * flow id, under which the sheet page is opened and paid. The app then asks for the result of that
 * flow, which is a purchase once one carries its id. Checkouts and purchases are kept in the back
 * end's `appStore`, and the helpers at the end turn plans and purchases into replies.
 */
import { readFileSync } from 'node:fs'
import type { FastifyRequest } from 'fastify'
import { endpoint, optional } from '../../src/core/api/endpoint'
import { listOf, text } from '../../src/core/json/Codec'
import type { Backend } from '../Backend'
import { type Plan, planOf } from '../membership/plans'
import { Refusal } from '../Refusal'
import { requireLocalRequest } from '../requireLocalRequest'
import { serve, servePublic } from '../serve'
import { requestLanguage, translate, translatePage } from '../translate'
import { type Purchase, paidUntil, type TestCard } from './FakeAppStore'
import { countryFromLanguages, localPrice } from './prices'

const getAccount = endpoint('GET', '/dev/store/account', {})
const getProducts = endpoint('POST', '/dev/store/products', { ids: listOf(text) })
const getPurchases = endpoint('GET', '/dev/store/purchases', {})
const startCheckout = endpoint('POST', '/dev/store/flows', {
  product_id: text,
  account_id: text,
  replaced_token: optional(text),
  mode: optional(text),
})
const getCheckoutResult = endpoint('GET', '/dev/store/flows/:flow', { flow: text })
const acknowledgePurchase = endpoint('POST', '/dev/store/complete', { purchase_token: text })
const changeSubscription = endpoint('POST', '/dev/store/subscriptions', {
  person: text,
  order_id: optional(text),
})
const pay = endpoint('POST', '/dev/store/sheet/:flow/pay', { flow: text, card: text })

/**
 * Each key is both a file name and the last part of a route, so a request can't choose which file
 * is read.
 */
const pageFiles = {
  'sheet.css': 'text/css',
  'sheet.js': 'text/javascript',
  'subscriptions.js': 'text/javascript',
}

/**
 * Reads the disk at each call, so an edited page shows on the next request. The path is relative
 * to this module, not to the working directory.
 */
const readPageFile = (name: string) => readFileSync(new URL(`./sheet/${name}`, import.meta.url), 'utf8')

/** Stands in for the phone's app store: its products, its purchase sheet, and what people have bought. */
export function storeRoutes(backend: Backend): void {
  const { app, appStore } = backend

  serve(backend, getAccount, (_, __, { request }) => ({
    country_code: countryFromLanguages(acceptedLanguages(request)),
  }))

  serve(backend, getProducts, ({ ids }, { id }, { request }) => {
    const isNew = appStore.purchasesOf(id).length === 0
    const buyer = {
      isNew,
      language: requestLanguage(request.headers),
      country: countryFromLanguages(acceptedLanguages(request)),
    }
    // An unknown product id makes `toProduct` return undefined, which becomes an empty list here,
    // so the product is left out instead of failing the whole request.
    return { products: ids.flatMap((productId) => toProduct(planOf(productId), buyer) ?? []) }
  })

  serve(backend, getPurchases, (_, { id }) => ({
    purchases: appStore.currentPurchases(id).map(toPurchaseUpdate),
  }))

  serve(backend, startCheckout, (question, { id: buyerId }, { request }) => {
    const { product_id: productId, account_id: accountId, replaced_token: replacedToken, mode } = question
    if (accountId.length > 100) throw new Refusal(400, 'This isn’t a valid order.')
    if (!planOf(productId)) throw new Refusal(404, 'This plan is no longer available.')
    const owned = appStore.currentPurchases(buyerId)
    // A plan that is set to end may be bought again, since `endsAt` is filled in. One that still
    // renews is refused, as it would be paid for twice.
    if (owned.some((purchase) => purchase.productId === productId && !purchase.endsAt)) {
      throw new Refusal(409, 'You already have this plan.')
    }
    const isDeferred = mode === 'DEFERRED'
    const replaced = replacedToken ?? undefined
    const language = requestLanguage(request.headers)
    const flow = { buyerId, productId, accountId, replacedToken: replaced, isDeferred, language }
    return { flow: appStore.startCheckout(flow) }
  })

  serve(backend, getCheckoutResult, ({ flow }, { id }) => {
    // Looks for a purchase first, and only among those of the person who asks. Without one, a
    // declined card gives 'error', and anything else gives 'canceled', including an unknown flow,
    // whose product id is then empty.
    const purchase = appStore.purchasesOf(id).find((each) => each.flow === flow)
    if (purchase) return { purchase: toPurchaseUpdate(purchase) }
    const { productId = '', isDeclined } = appStore.checkout(flow) ?? {}
    return { purchase: { status: isDeclined ? 'error' : 'canceled', productId, isUnfinished: false } }
  })

  serve(backend, acknowledgePurchase, ({ purchase_token: token }, { id }) => appStore.acknowledge(id, token))

  subscriptionRoutes(backend)

  // The sheet is a page of its own; whoever knows its address is the one who opened it.
  for (const [name, type] of Object.entries(pageFiles)) {
    app.get(`/dev/store/${name}`, async (_, reply) => reply.type(type).send(readPageFile(name)))
  }
  app.get<{ Params: { flow: string } }>('/dev/store/sheet/:flow', async (request, reply) => {
    const flow = appStore.checkout(request.params.flow)
    if (!flow) throw new Refusal(404, 'This purchase has expired. Please start over.')
    const { buyerId, productId, language } = flow
    // Repeats the steps of the product list, so that a new buyer sees the same introductory price
    // here. The language comes from the flow, where it was stored when the checkout started.
    const isNew = appStore.purchasesOf(buyerId).length === 0
    const country = countryFromLanguages(acceptedLanguages(request))
    // The plan exists, because a checkout with an unknown product is refused before a flow is
    // created.
    const product = toProduct(planOf(productId)!, { isNew, language, country })!
    const words: Record<string, string> = { title: product.title, terms: product.description }
    reply.header('Cache-Control', 'no-store')
    // Translation comes before filling in, because `translatePage` skips texts with a brace and
    // `terms` has already been translated. A placeholder without an entry in `words` becomes
    // empty.
    return reply
      .type('text/html')
      .send(
        translatePage(language, readPageFile('sheet.html')).replace(
          /\{(\w+)\}/g,
          (_, name: string) => words[name] ?? '',
        ),
      )
  })

  servePublic(backend, pay, ({ flow, card }) => {
    if (!appStore.checkout(flow)) throw new Refusal(404, 'This purchase has expired. Please start over.')
    const purchase = appStore.pay(flow, card as TestCard)
    // The sheet reacts to three results: 'declined' lets the buyer try again, while 'pending' and
    // 'purchased' show the confirmation and close the sheet.
    return { status: purchase ? toPurchaseUpdate(purchase).status : 'declined' }
  })
}

/** Where the store's own app would be: everybody's subscriptions on this machine, to cancel and to see renewed. */
function subscriptionRoutes(backend: Backend): void {
  const { app, accounts, appStore } = backend

  app.get('/dev/store', async (request, reply) => {
    requireLocalRequest(request)
    const people = accounts.all().flatMap(({ id, username }) => {
      const owned = appStore.currentPurchases(id)
      return owned.length ? [subscriptionSection(id, username, owned)] : []
    })
    const list = people.join('') || '<p>No subscriptions yet.</p>'
    // The list is passed as a function because a string would give `$&` and similar signs in a
    // username a special meaning in `replace`.
    return reply.type('text/html').send(readPageFile('subscriptions.html').replace('{list}', () => list))
  })

  /** Cancels the order; without one, a month passes for this person. */
  servePublic(backend, changeSubscription, ({ person, order_id: orderId }, { request }) => {
    requireLocalRequest(request)
    const purchase = appStore.purchasesOf(person).find((each) => each.orderId === orderId)
    // An order id that isn't among this person's purchases changes nothing. The second condition
    // keeps it from being taken for a request to skip a month.
    if (purchase) appStore.cancel(person, purchase.token)
    else if (!orderId) appStore.skipMonth(person)
  })
}

function subscriptionSection(id: string, username: string, purchases: readonly Purchase[]): string {
  const rows = purchases.map((purchase) => {
    const day = new Date(paidUntil(purchase)).toDateString()
    const { name } = planOf(purchase.productId)!
    const button = `<button data-person="${id}" data-order="${purchase.orderId}">Cancel</button>`
    // A subscription that already has an end gets no Cancel button, only the date until which it
    // is paid.
    return purchase.endsAt
      ? `<p><b>Zorvi ${name}</b> ends on ${day}</p>`
      : `<p><b>Zorvi ${name}</b> renews on ${day} ${button}</p>`
  })
  return `<section><h2>${escapeHtml(username)}</h2>${rows.join('')}<button data-person="${id}">Skip ahead a month</button></section>`
}

/**
 * Turns each sign into its numeric entity, so `<` becomes `&#60;`. A single pass keeps the new
 * ampersands from being escaped again.
 */
const escapeHtml = (name: string) => name.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/**
 * Keyed by the `billingPeriod` that `toProduct` builds. A plan of another length needs an entry
 * here, or there is no text to translate.
 */
const periodTexts: Record<string, string> = {
  P1M: '{1} a month',
  P3M: '{1} every 3 months',
  P1Y: '{1} a year',
}

const acceptedLanguages = (request: FastifyRequest) => request.headers['accept-language']

interface Buyer {
  /** Has never had a plan. */
  isNew: boolean
  language: string
  country: string
}

/**
 * Describes a plan as the app's store library would, in the buyer's currency. With an introductory
 * price of 5 dollars and a usual one of 10, a new buyer in GB gets two phases, £4.50 (4,500,000
 * micros) and £9.00. Others get only the second.
 */
function toProduct(plan: Plan | undefined, { isNew, language, country }: Buyer) {
  if (!plan) return undefined
  const billingPeriod = plan.months === 12 ? 'P1Y' : `P${plan.months}M`
  const dollars = isNew && plan.introPrice ? [plan.introPrice, plan.price] : [plan.price]
  const prices = dollars.map((each) => localPrice(country, language, each))
  // The first price is what the buyer pays now: the introductory one if it applies, otherwise the
  // usual one.
  const { amount, currency, text: price } = prices[0]!
  const phases = prices.map((each) => ({
    billingPeriod,
    formattedPrice: each.text,
    priceMicros: Math.round(each.amount * 1_000_000),
  }))
  const terms = prices.map((each) => translate(language, periodTexts[billingPeriod]!, each.text))
  return {
    id: plan.productId,
    price,
    rawPrice: amount,
    currencyCode: currency,
    title: `Zorvi ${plan.name}`,
    description: terms.length > 1 ? translate(language, '{1} at first, then {2}', ...terms) : terms[0]!,
    offers: [phases],
  }
}

function toPurchaseUpdate(purchase: Purchase) {
  const { token: purchaseToken, productId, orderId, accountId, decidedAt, isAcknowledged, endsAt } = purchase
  // Nothing has to update a pending purchase: it counts as purchased as soon as the clock reaches
  // `decidedAt`. Until then it isn't unfinished either, so the app isn't told to acknowledge it.
  const isPending = decidedAt > Date.now()
  return {
    status: isPending ? 'pending' : 'purchased',
    productId,
    receipt: { purchaseToken, productId, orderId, accountId },
    isUnfinished: !isPending && !isAcknowledged,
    isAutoRenewing: endsAt === undefined,
  }
}

/*
 * Puts the fake app store on the network. The app lists products, starts a checkout and gets a
 * flow id, which opens the purchase sheet. The sheet pays under that id, and the app then asks for
 * the result and acknowledges the purchase. All state lives in the app store object of the back
 * end; the code here checks requests and translates plans and purchases into the shapes the app
 * reads. A separate development page cancels subscriptions and moves them through time.
 */
import { readFileSync } from 'node:fs'
import type { FastifyRequest } from 'fastify'
import { endpoint, optional } from '../../src/core/api/endpoint'
import { listOf, text } from '../../src/core/json/Codec'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { type Plan, planByProductId } from '../membership/plans'
import { requireLocalRequest } from '../requireLocalRequest'
import { serve, servePublic } from '../serve'
import { languageFromHeaders, translate, translatePage } from '../translate'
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

const pageFiles = {
  'sheet.css': 'text/css',
  'sheet.js': 'text/javascript',
  'subscriptions.js': 'text/javascript',
}

/**
 * Reads the file anew for each request, so changes to the sheet show up without a restart.
 */
const readPageFile = (name: string) => readFileSync(new URL(`./sheet/${name}`, import.meta.url), 'utf8')

/** Fake app store: products, purchase sheet and purchases. */
export function fakeAppStoreRoutes(backend: Backend): void {
  const { app, appStore } = backend

  serve(backend, getAccount, (_, __, { request }) => ({
    country_code: countryFromLanguages(acceptedLanguages(request)),
  }))

  serve(backend, getProducts, ({ ids }, { id }, { request }) => {
    // Ended purchases count as well, so nobody gets the introductory price again after cancelling.
    const isNew = appStore.purchasesOf(id).length === 0
    const buyer = {
      isNew,
      language: languageFromHeaders(request.headers),
      country: countryFromLanguages(acceptedLanguages(request)),
    }
    // An unknown product id yields an empty list, which flatMap drops, so the answer can be
    // shorter than the question.
    return { products: ids.flatMap((productId) => toProduct(planByProductId(productId), buyer) ?? []) }
  })

  serve(backend, getPurchases, (_, { id }) => ({
    purchases: appStore.currentPurchases(id).map(toPurchaseUpdate),
  }))

  serve(backend, startCheckout, (fields, { id: buyerId }, { request }) => {
    const { product_id: productId, account_id: accountId, replaced_token: replacedToken, mode } = fields
    if (accountId.length > 100) throw new HttpError(400, 'This isn’t a valid order.')
    if (!planByProductId(productId)) throw new HttpError(404, 'This plan is no longer available.')
    const owned = appStore.currentPurchases(buyerId)
    // Only a plan that still renews blocks the purchase. One that was cancelled but is still
    // running has an end date and can be bought again.
    if (owned.some((purchase) => purchase.productId === productId && !purchase.endsAt)) {
      throw new HttpError(409, 'You already have this plan.')
    }
    // A deferred plan starts when the paid period of the replaced one ends. With any other mode,
    // or none, it starts with the payment.
    const isDeferred = mode === 'DEFERRED'
    const replaced = replacedToken ?? undefined
    const language = languageFromHeaders(request.headers)
    const checkout = { buyerId, productId, accountId, replacedToken: replaced, isDeferred, language }
    return { flow: appStore.startCheckout(checkout) }
  })

  serve(backend, getCheckoutResult, ({ flow }, { id }) => {
    // Purchases are searched first, because they are stored, while a checkout is only in memory
    // and may have been dropped. Searching just this user's purchases keeps other people's flows
    // out of the answer.
    const purchase = appStore.purchasesOf(id).find((candidate) => candidate.flow === flow)
    if (purchase) return { purchase: toPurchaseUpdate(purchase) }
    // Without a purchase, only a declined card is an error. A sheet that is still unpaid, was
    // closed or is no longer known counts as canceled.
    const { productId = '', isDeclined } = appStore.checkoutById(flow) ?? {}
    return { purchase: { status: isDeclined ? 'error' : 'canceled', productId, isUnfinished: false } }
  })

  serve(backend, acknowledgePurchase, ({ purchase_token: token }, { id }) => appStore.acknowledge(id, token))

  subscriptionRoutes(backend)

  // The sheet has no sign-in. Its URL contains a random id, which only the buyer knows.
  for (const [name, type] of Object.entries(pageFiles)) {
    app.get(`/dev/store/${name}`, async (_, reply) => reply.type(type).send(readPageFile(name)))
  }
  app.get<{ Params: { flow: string } }>('/dev/store/sheet/:flow', async (request, reply) => {
    const checkout = appStore.checkoutById(request.params.flow)
    if (!checkout) throw new HttpError(404, 'This purchase has expired. Please start over.')
    const { buyerId, productId, language } = checkout
    const isNew = appStore.purchasesOf(buyerId).length === 0
    const country = countryFromLanguages(acceptedLanguages(request))
    // The plan is known to exist, because a checkout is only started for a known product.
    const product = toProduct(planByProductId(productId)!, { isNew, language, country })!
    const texts: Record<string, string> = { title: product.title, terms: product.description }
    // The terms depend on whether the buyer has had a plan, so an old copy of the sheet could show
    // the wrong price.
    reply.header('Cache-Control', 'no-store')
    // The placeholders are filled after translation, since the terms are already in the buyer's
    // language. A placeholder without a text disappears.
    return reply
      .type('text/html')
      .send(
        translatePage(language, readPageFile('sheet.html')).replace(
          /\{(\w+)\}/g,
          (_, name: string) => texts[name] ?? '',
        ),
      )
  })

  servePublic(backend, pay, ({ flow, card }) => {
    // Paying returns undefined both for an unknown checkout and for a declined card. Ruling out
    // the first here means that undefined below can only mean declined.
    if (!appStore.checkoutById(flow))
      throw new HttpError(404, 'This purchase has expired. Please start over.')
    const purchase = appStore.pay(flow, card as TestCard)
    return { status: purchase ? toPurchaseUpdate(purchase).status : 'declined' }
  })
}

/** Development page with the subscriptions of all users, for cancelling and renewing them. */
function subscriptionRoutes(backend: Backend): void {
  const { app, accounts, appStore } = backend

  app.get('/dev/store', async (request, reply) => {
    // Comes before any account is read, because the page shows the plans of all users without a
    // sign-in.
    requireLocalRequest(request)
    const sections = accounts.all().flatMap(({ id, username }) => {
      const owned = appStore.currentPurchases(id)
      return owned.length ? [subscriptionSection(id, username, owned)] : []
    })
    const list = sections.join('') || '<p>No subscriptions yet.</p>'
    // The list is passed as a function because replace gives dollar signs in a plain string a
    // special meaning, and a username may contain them.
    return reply.type('text/html').send(readPageFile('subscriptions.html').replace('{list}', () => list))
  })

  /** Cancels an order, or fast-forwards a month if there is no order id. */
  servePublic(backend, changeSubscription, ({ person: buyerId, order_id: orderId }, { request }) => {
    requireLocalRequest(request)
    // Without an order id nothing matches, since every purchase has one, and the month is skipped.
    // An id that doesn't match changes nothing.
    const purchase = appStore.purchasesOf(buyerId).find((candidate) => candidate.orderId === orderId)
    if (purchase) appStore.cancel(buyerId, purchase.token)
    else if (!orderId) appStore.skipMonth(buyerId)
  })
}

function subscriptionSection(id: string, username: string, purchases: readonly Purchase[]): string {
  const rows = purchases.map((purchase) => {
    // One call serves both cases below: it returns the end date if there is one, otherwise the end
    // of the current billing period.
    const day = new Date(paidUntil(purchase)).toDateString()
    const { name } = planByProductId(purchase.productId)!
    const button = `<button data-person="${id}" data-order="${purchase.orderId}">Cancel</button>`
    return purchase.endsAt
      ? `<p><b>Zorvi ${name}</b> ends on ${day}</p>`
      : `<p><b>Zorvi ${name}</b> renews on ${day} ${button}</p>`
  })
  return `<section><h2>${escapeHtml(username)}</h2>${rows.join('')}<button data-person="${id}">Skip ahead a month</button></section>`
}

/**
 * Writes each special character as its numeric code, 38 for an ampersand. Quotes are included, so
 * the result also fits into a quoted attribute.
 */
const escapeHtml = (name: string) => name.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`)

/**
 * Needs an entry for each billing period that a plan can have, because the lookup in toProduct
 * relies on finding one.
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
 * Describes a plan as a store product. With an introductory price of 5 and a regular price of 10,
 * a new buyer gets two phases, 5 as the main price and a description that names both. Anybody else
 * gets one phase with 10.
 */
function toProduct(plan: Plan | undefined, { isNew, language, country }: Buyer) {
  if (!plan) return undefined
  // One month becomes P1M, three become P3M, and twelve become P1Y rather than P12M.
  const billingPeriod = plan.months === 12 ? 'P1Y' : `P${plan.months}M`
  const dollars = isNew && plan.introPrice ? [plan.introPrice, plan.price] : [plan.price]
  const prices = dollars.map((price) => localPrice(country, language, price))
  // The first price is the one to pay now. It always exists, because both lists above contain the
  // regular price.
  const { amount, currency, text: price } = prices[0]!
  // Prices are sent in millionths: 9.99 becomes 9990000. Rounding removes the fractions that
  // floating-point multiplication can leave.
  const phases = prices.map((price) => ({
    billingPeriod,
    formattedPrice: price.text,
    priceMicros: Math.round(price.amount * 1_000_000),
  }))
  const terms = prices.map((price) => translate(language, periodTexts[billingPeriod]!, price.text))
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

/**
 * The status is worked out from the clock on each call, so a slow card turns from pending to
 * purchased without any write. A purchase is unfinished from its payment until the app
 * acknowledges it. Cancelling or replacing a plan sets its end date, and either one stops the
 * renewal.
 */
function toPurchaseUpdate(purchase: Purchase) {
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

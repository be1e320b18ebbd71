import { ask } from '../../core/api/ask'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { S } from '../../l10n/S'
import { getPlans } from '../../model/plan/planCalls'
import type { SubscriptionPlan } from '../../model/plan/SubscriptionPlan'
import type { StoreProduct } from '../../platform/store/AppStore'
import { IAPStoreUtil } from './IAPStoreUtil'

/** A plan as it can be bought here. */
export interface PlanOffer {
  plan: SubscriptionPlan
  product: StoreProduct
}

/** The plans on sale where the person is, and those of them that the phone's store sells, in the same order. */
export interface PlanCatalog {
  plans: readonly SubscriptionPlan[]
  offers: readonly PlanOffer[]
}

let cachedCatalog: { catalogue: PlanCatalog; language: string } | undefined

/** The last one in the language of the moment, so that the plan page has something to show at once. */
export const getCachedCatalog = (): PlanCatalog | undefined =>
  cachedCatalog?.language === S.language ? cachedCatalog.catalogue : undefined

/** Rejects with words for the person when the back end doesn't tell the plans, or the store what they cost. */
export async function fetchPlanCatalog(): Promise<PlanCatalog> {
  const { language } = S
  const reply = await ask(getPlans, { country_code: await IAPStoreUtil.getCountryCode() })
  // An answer that can't be read says nothing about its own fault.
  if (!reply.data)
    throw new Error(reply.status === 200 ? S.current.systemBusyPleaseTryAgain : errorMessageFor(reply))
  const { plans } = reply.data
  const products = await fetchProducts(plans)
  const offers = plans.flatMap((plan) => {
    const product = products.find(({ id }) => id === plan.androidProductId)
    if (!product && products.length)
      inAppLogUtil.logWarning(`The store doesn't sell ${plan.name}: ${plan.androidProductId}`)
    return product ? [{ plan, product }] : []
  })
  const catalogue = { plans, offers }
  if (offers.length) cachedCatalog = { catalogue, language }
  return catalogue
}

/** Of several that cost the same, the first. */
export const cheapestOffer = (offers: readonly PlanOffer[]): PlanOffer | undefined =>
  offers.reduce<PlanOffer | undefined>(
    (best, offer) => (best && best.product.rawPrice <= offer.product.rawPrice ? best : offer),
    undefined,
  )

async function fetchProducts(plans: readonly SubscriptionPlan[]): Promise<StoreProduct[]> {
  const store = await IAPStoreUtil.store()
  if (!store) {
    inAppLogUtil.logInfo('There is no store here.')
    return []
  }
  try {
    return await store.products([...new Set(plans.flatMap(({ androidProductId }) => androidProductId ?? []))])
  } catch (error) {
    inAppLogUtil.logError(`The store doesn't tell its products: ${error}`)
    throw new Error(S.current.networkConnectionFailedPleaseTryAgain)
  }
}

import { ask } from '../../core/api/ask'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { S } from '../../l10n/S'
import { getPlans } from '../../model/plan/planEndpoints'
import type { SubscriptionPlan } from '../../model/plan/SubscriptionPlan'
import type { StoreProduct } from '../../platform/store/AppStore'
import { IAPStoreUtil } from './IAPStoreUtil'

/** A plan that can be bought on this phone. */
export interface PlanOffer {
  plan: SubscriptionPlan
  product: StoreProduct
}

/** The plans for the user's country, and which of them the phone's store sells, in the same order. */
export interface PlanCatalog {
  plans: readonly SubscriptionPlan[]
  offers: readonly PlanOffer[]
}

let cachedCatalog: { catalog: PlanCatalog; language: string } | undefined

/** The last catalog in the current language, so that the plan page can show it while loading. */
export const getCachedPlanCatalog = (): PlanCatalog | undefined =>
  cachedCatalog?.language === S.language ? cachedCatalog.catalog : undefined

/** Rejects with a message for the user if loading the plans or their prices fails. */
export async function fetchPlanCatalog(): Promise<PlanCatalog> {
  const { language } = S
  const response = await ask(getPlans, { country_code: await IAPStoreUtil.getCountryCode() })
  // With a status of 200, the response is invalid and contains no error message.
  if (!response.data)
    throw new Error(response.status === 200 ? S.current.systemBusyPleaseTryAgain : errorMessageFor(response))
  const { plans } = response.data
  const products = await fetchProducts(plans)
  const offers = plans.flatMap((plan) => {
    const product = products.find(({ id }) => id === plan.androidProductId)
    if (!product && products.length)
      inAppLogUtil.logWarning(`The store doesn't sell ${plan.name}: ${plan.androidProductId}`)
    return product ? [{ plan, product }] : []
  })
  const catalog = { plans, offers }
  if (offers.length) cachedCatalog = { catalog, language }
  return catalog
}

/** The first one if several have the same price. */
export const cheapestOffer = (offers: readonly PlanOffer[]): PlanOffer | undefined =>
  offers.reduce<PlanOffer | undefined>(
    (cheapest, offer) => (cheapest && cheapest.product.rawPrice <= offer.product.rawPrice ? cheapest : offer),
    undefined,
  )

async function fetchProducts(plans: readonly SubscriptionPlan[]): Promise<StoreProduct[]> {
  const store = await IAPStoreUtil.store()
  if (!store) {
    inAppLogUtil.logInfo('This phone has no app store.')
    return []
  }
  try {
    return await store.products([...new Set(plans.flatMap(({ androidProductId }) => androidProductId ?? []))])
  } catch (error) {
    inAppLogUtil.logError(`Loading the store's products failed: ${error}`)
    throw new Error(S.current.networkConnectionFailedPleaseTryAgain)
  }
}

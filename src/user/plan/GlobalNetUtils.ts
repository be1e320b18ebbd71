import { ApiProvider } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { firstLetterBig } from '../../core/format/firstLetterBig'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import { getMembershipImages, getPlanAndCredits } from '../../model/plan/planEndpoints'
import { fileCache } from '../../platform/files/FileCache'
import type { StoreProduct } from '../../platform/store/AppStore'
import { GlobalNetCache } from './GlobalNetCache'
import { IAPStoreUtil } from './IAPStoreUtil'
import { OverlayClaimCreditsManager } from './OverlayClaimCreditsManager'
import { cheapestOffer, fetchPlanCatalog, type PlanCatalog } from './PlanCatalog'
import { storedPlanAndCredits } from './storedPlanAndCredits'

export interface NextLevelPrice {
  product?: StoreProduct
  level: number
}

export const GlobalNetUtils = {
  /** Loads the user's plan and credits. Undefined if that fails. */
  async onRequestUserRemaining(): Promise<PlanInfoModel | undefined> {
    const api = locator.find(ApiProvider)
    const { token } = api
    const countryCode = await IAPStoreUtil.getCountryCode()
    GlobalNetCache.saveCountryCode(countryCode)
    // This endpoint takes the country code in quotes.
    const { data } = await ask(getPlanAndCredits, { country_code: `'${countryCode}'` })
    // After a sign-out, the plan would be stored for the next user.
    if (!data || token !== api.token) return undefined
    // The back end sets this only once a day.
    if (data.daily_credits_deposited_today) {
      OverlayClaimCreditsManager.show(String(data.daily_credits_amount ?? 0))
    }
    const { user_plan: plan, remaining } = data
    const name = firstLetterBig(plan?.name ?? 'Free')
    const hasLevel = plan?.levels !== undefined
    const record = new PlanInfoModel({
      userPlanName: name,
      userPlanLevel: plan?.levels ?? 0,
      purchased_app_id: (hasLevel && plan.purchased_app_id) || '',
      purchased_platform: (hasLevel && plan.purchased_platform) || '',
      userPlanRemaining: remaining,
      userPlanRemainingCredits:
        name === 'Free' || remaining?.credits === undefined ? undefined : String(remaining.credits),
    })
    storedPlanAndCredits.saveUserRemaining(JSON.stringify(record))
    return record
  },

  /** The cheapest plan. Undefined if the store doesn't sell any. */
  async onFetchFirstCommodityPrice(): Promise<StoreProduct | undefined> {
    const catalog = await fetchCatalogIfSellable()
    return cheapestOffer(catalog?.offers ?? [])?.product
  },

  /**
   * The cheapest plan above this level, without `product` if there is none. Undefined if loading the plans failed:
   * views then keep the price that they show.
   */
  async onFetchNextLevelPrice(userLevel: number): Promise<NextLevelPrice | undefined> {
    const catalog = await fetchCatalogIfSellable()
    if (!catalog) return undefined
    const higherOffers = catalog.offers.filter(({ plan }) => (plan.levels ?? 0) > userLevel)
    const cheapest = cheapestOffer(higherOffers)
    return { level: cheapest?.plan.levels ?? 0, ...(cheapest && { product: cheapest.product }) }
  },

  /** Preloads the images of the membership page. */
  async onRequestSubscribeConfig(): Promise<void> {
    const { data, status } = await ask(getMembershipImages, {})
    if (status !== 200) return GlobalNetCache.saveSubscribeBackground('')
    if (!data) return
    const { url = '', getplus = [] } = data
    try {
      if (url) await fileCache.url(url)
      GlobalNetCache.saveSubscribeBackground(url)
      GlobalNetCache.saveSubscribeTagImage(JSON.stringify(getplus))
    } catch (error) {
      inAppLogUtil.logError(`Loading the background of the membership page failed: ${error}`)
    }
  },
}

/** Doesn't request plans if this phone has no store. Undefined if loading them failed. */
async function fetchCatalogIfSellable(): Promise<PlanCatalog | undefined> {
  if (!(await IAPStoreUtil.store())) return { plans: [], offers: [] }
  return fetchPlanCatalog().catch(() => undefined)
}

import { ApiProvider } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { firstLetterBig } from '../../core/format/firstLetterBig'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import { getPlanAndCredits, getPlanImages } from '../../model/plan/planCalls'
import { fileCache } from '../../platform/files/FileCache'
import type { StoreProduct } from '../../platform/store/AppStore'
import { GlobalNetCache } from './GlobalNetCache'
import { IAPStoreUtil } from './IAPStoreUtil'
import { OverlayClaimCreditsManager } from './OverlayClaimCreditsManager'
import { cheapestOffer, fetchPlanCatalog, type PlanCatalog } from './PlanCatalog'
import { storedPlan } from './storedPlan'

export interface NextLevelPrice {
  product?: StoreProduct
  level: number
}

export const GlobalNetUtils = {
  /** The plan and the credits; undefined when the back end can't say. */
  async onRequestUserRemaining(): Promise<PlanInfoModel | undefined> {
    const api = locator.find(ApiProvider)
    const { token } = api
    const countryCode = await IAPStoreUtil.getCountryCode()
    GlobalNetCache.saveCountryCode(countryCode)
    const { data } = await ask(getPlanAndCredits, { country_code: `'${countryCode}'` })
    // After a sign-out it would be taken for the next user's.
    if (!data || token !== api.token) return undefined
    // The back end says so once a day.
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
    storedPlan.saveUserRemaining(JSON.stringify(record))
    return record
  },

  /** The cheapest way to a plan; undefined where the store has none. */
  async onFetchFirstCommodityPrice(): Promise<StoreProduct | undefined> {
    const catalogue = await fetchCatalogIfSellable()
    return cheapestOffer(catalogue?.offers ?? [])?.product
  },

  /**
   * The cheapest way to a plan above this level, and that plan's level; without `details` there is none. Undefined
   * when nobody can say: whoever shows a price keeps it then.
   */
  async onFetchNextLevelPrice(userLevel: number): Promise<NextLevelPrice | undefined> {
    const catalogue = await fetchCatalogIfSellable()
    if (!catalogue) return undefined
    const above = catalogue.offers.filter(({ plan }) => (plan.levels ?? 0) > userLevel)
    const best = cheapestOffer(above)
    return { level: best?.plan.levels ?? 0, ...(best && { product: best.product }) }
  },

  /** Has the pictures of the membership page here before anybody opens it. */
  async onRequestSubscribeConfig(): Promise<void> {
    const { data, status } = await ask(getPlanImages, {})
    if (status !== 200) return GlobalNetCache.saveSubscribeBackground('')
    if (!data) return
    const { url = '', getplus = [] } = data
    try {
      if (url) await fileCache.url(url)
      GlobalNetCache.saveSubscribeBackground(url)
      GlobalNetCache.saveSubscribeTagImage(JSON.stringify(getplus))
    } catch (error) {
      inAppLogUtil.logError(`The picture behind the plans can't be had: ${error}`)
    }
  },
}

/** Nobody is asked for plans where nothing can be bought. Undefined when nobody can say. */
async function fetchCatalogIfSellable(): Promise<PlanCatalog | undefined> {
  if (!(await IAPStoreUtil.store())) return { plans: [], offers: [] }
  return fetchPlanCatalog().catch(() => undefined)
}

import { ApiProvider } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { firstLetterBig } from '../../core/format/firstLetterBig'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import { getPlanPictures, getRemaining } from '../../model/plan/planCalls'
import { fileCache } from '../../platform/files/FileCache'
import type { StoreProduct } from '../../platform/store/AppStore'
import { type Catalogue, cheapest, fetchCatalogue } from './Catalogue'
import { GlobalNetCache } from './GlobalNetCache'
import { IAPStoreUtil } from './IAPStoreUtil'
import { OverlayClaimCreditsManager } from './OverlayClaimCreditsManager'
import { storedPlan } from './storedPlan'

export interface NextLevelPrice {
  details?: StoreProduct
  level: number
}

export const GlobalNetUtils = {
  /** The plan and the credits; undefined when the back end can't say. */
  async onRequestUserRemaining(): Promise<PlanInfoModel | undefined> {
    const api = locator.find(ApiProvider)
    const { token } = api
    const countryCode = await IAPStoreUtil.getCountryCode()
    GlobalNetCache.saveCountryCode(countryCode)
    const { answer } = await ask(getRemaining, { country_code: `'${countryCode}'` })
    // After a sign-out it would be taken for the next user's.
    if (!answer || token !== api.token) return undefined
    // The back end says so once a day.
    if (answer.daily_credits_deposited_today) {
      OverlayClaimCreditsManager.show(String(answer.daily_credits_amount ?? 0))
    }
    const { user_plan: plan, remaining } = answer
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
    const catalogue = await catalogueToSell()
    return cheapest(catalogue?.offers ?? [])?.product
  },

  /**
   * The cheapest way to a plan above this level, and that plan's level; without `details` there is none. Undefined
   * when nobody can say: whoever shows a price keeps it then.
   */
  async onFetchNextLevelPrice(userLevel: number): Promise<NextLevelPrice | undefined> {
    const catalogue = await catalogueToSell()
    if (!catalogue) return undefined
    const above = catalogue.offers.filter(({ plan }) => (plan.levels ?? 0) > userLevel)
    const best = cheapest(above)
    return { level: best?.plan.levels ?? 0, ...(best && { details: best.product }) }
  },

  /** Has the pictures of the membership page here before anybody opens it. */
  async onRequestSubscribeConfig(): Promise<void> {
    const { answer, status } = await ask(getPlanPictures, {})
    if (status !== 200) return GlobalNetCache.saveSubscribeBackground('')
    if (!answer) return
    const { url = '', getplus = [] } = answer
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
async function catalogueToSell(): Promise<Catalogue | undefined> {
  if (!(await IAPStoreUtil.store())) return { plans: [], offers: [] }
  return fetchCatalogue().catch(() => undefined)
}

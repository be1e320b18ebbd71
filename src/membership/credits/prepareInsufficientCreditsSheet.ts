/*
 * Loads the user's plan and the countries with rewarded invitations in parallel, and combines them
 * into the data for the sheet. The plan is essential: without it, the user gets a toast and the
 * caller undefined. The countries only influence `canInvite`.
 */
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { convertToAlpha3 } from '../../core/format/convertToAlpha3'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import { getRewardedCountries } from '../../model/referral/referralEndpoints'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { GlobalNetCache } from '../../user/plan/GlobalNetCache'
import { GlobalNetUtils } from '../../user/plan/GlobalNetUtils'

let isLoading = false

/** Data for the sheet about insufficient credits. Undefined if the sheet is already open, or if loading fails. */
export async function prepareInsufficientCreditsSheet(
  scene: string,
  isOpen: () => boolean,
): Promise<{ plan: PlanInfoModel; canInvite: boolean } | undefined> {
  const analytics = locator.find(AnalyticsManager)
  // Counts each shortage, even if no sheet follows. The later `creditInfPop` counts only the calls
  // that return data.
  analytics.event(AnalyticEvent.creditsInsufficientShow, { platform: 'app', user_id: currentUserId() })
  if (isLoading || isOpen()) return undefined
  // Set before the first `await`, so a second call in the same tick is already turned away.
  isLoading = true
  const responses = Promise.all([
    GlobalNetUtils.onRequestUserRemaining().catch(() => undefined),
    ask(getRewardedCountries, {}),
  ])
  const [plan, { data: countries = [] }] = await LoadingUtil.showWhile(responses)
  isLoading = false
  if (!plan) {
    showFailToast(S.current.requestTimedOutPleaseTryAgain)
    return undefined
  }
  analytics.event(AnalyticEvent.creditInfPop, { sence: scene })
  // Cached by `onRequestUserRemaining`. Empty if the store doesn't provide it.
  const country = GlobalNetCache.getCountryCode()
  // With "USA" cached, the list `['DE', 'US']` gives true and `['DE']` gives false. So does a
  // response without data, because the list is then empty.
  return { plan, canInvite: !country || countries.map(convertToAlpha3).includes(country) }
}

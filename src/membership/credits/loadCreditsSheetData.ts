/*
 * Collects the plan and the decision about invitations for the sheet about missing credits. Both
 * requests run at the same time behind a loading indicator. The module-wide `isLoading` turns away
 * calls that arrive during the wait, and `isOpen` those that arrive when the sheet is there.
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
import { getDevelopedCountries } from '../../model/referral/referralCalls'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { GlobalNetCache } from '../../user/plan/GlobalNetCache'
import { GlobalNetUtils } from '../../user/plan/GlobalNetUtils'

let isLoading = false

/** What the sheet about missing credits has to show; undefined when it can't or needn't be opened. */
export async function loadCreditsSheetData(
  scene: string,
  isOpen: () => boolean,
): Promise<{ plan: PlanInfoModel; canInvite: boolean } | undefined> {
  const analytics = locator.find(AnalyticsManager)
  analytics.event(AnalyticEvent.creditsInsufficientShow, { platform: 'app', user_id: currentUserId() })
  if (isLoading || isOpen()) return undefined
  isLoading = true
  // The `catch` keeps a failed plan request from rejecting the whole `Promise.all`. A rejection
  // would skip the reset of `isLoading`, and every later call would return undefined.
  const answers = Promise.all([
    GlobalNetUtils.onRequestUserRemaining().catch(() => undefined),
    ask(getDevelopedCountries, {}),
  ])
  const [plan, { data: countries = [] }] = await LoadingUtil.showWhile(answers)
  isLoading = false
  if (!plan) {
    showFailToast(S.current.requestTimedOutPleaseTryAgain)
    return undefined
  }
  analytics.event(AnalyticEvent.creditInfPop, { sence: scene })
  // Known since the plan was asked for, unless the store doesn't tell.
  const country = GlobalNetCache.getCountryCode()
  // Invites if the country is unknown. Otherwise the listed codes are converted to three letters
  // before the comparison.
  return { plan, canInvite: !country || countries.map(convertToAlpha3).includes(country) }
}

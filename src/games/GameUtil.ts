import { AnalyticsManager } from '../core/AnalyticsManager'
import { currentUserId } from '../core/currentUserId'
import { showInfoToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { S } from '../l10n/S'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { storedGameSettings } from './storedGameSettings'

export const GameUtil = {
  /** What the back end says about paying for a game. Some of it leads to the membership page. */
  async navigateByCode(code: string, sence?: string): Promise<void> {
    if (code !== 'insufficient_grade' && code !== 'insufficient_points') return
    if (sence) locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.creditInfSub, { sence })
    showInfoToast(S.current.subscribeToGetMorePremiumFeatures)
  },

  /** The user has given the games a picture of themselves. */
  hasUserGameCharacter(): boolean {
    const character = storedGameSettings.getUserGameCharacter()
    return !!character?.avatar_url && character.userId === currentUserId()
  },
}

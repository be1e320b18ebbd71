import { AnalyticsManager } from '../core/AnalyticsManager'
import { page } from '../core/navigator/page'
import { locator } from '../core/ServiceLocator'
import type { AnalyticEvent } from '../platform/analytics/AnalyticEvent'

/** Here people give the games a picture of themselves. */
export const createGameCharacterPage = page(
  '/CreateGameCharacterPage',
  async () => (await import('../games/character/CreateGameCharacterPage')).CreateGameCharacterPage,
)

/** Opens it, and says where from. */
export function createCharacter(from: AnalyticEvent): void {
  void createGameCharacterPage.open()
  locator.maybeFind(AnalyticsManager)?.event(from)
}

/*
 * Opens the game catalog at the category that matches the tapped notice's path.
 */
import type { PushMessage } from '../../platform/notifications/PushMessage'
import { gameCatalogPage } from '../../routes/pages'
import { BaseNotificationHandler, isCurrentPage } from './BaseNotificationHandler'

const categories = new Map([
  ['/tazuri/game/list/script', 'script'],
  ['/tazuri/game/list/persona', 'persona'],
] as const)

/** New games are available. */
export class ListNotificationHandler extends BaseNotificationHandler {
  override handleNotificationClick({ data }: PushMessage): void {
    // The cast lets any string, or a missing path, be looked up; without a match the tap does
    // nothing.
    const category = categories.get(data.path as never)
    if (category && !isCurrentPage(gameCatalogPage)) void gameCatalogPage.open({ category })
  }
}

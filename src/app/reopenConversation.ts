import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { takePersistedProps } from '../core/navigator/persistProps'
import { GlobalAppLinkUtils } from '../links/GlobalAppLinkUtils'
import { hasTappedMessage } from '../platform/notifications/tappedMessage'
import { openConversations } from '../routes/openConversations'
import { groupChatGamePage, groupChatMessagePage, reportDetailPage } from '../routes/pages'
import { startHome } from './mainTabPage'

/**
 * After a reload, or when the phone has stopped the app to get at its memory, the user is back in the conversation or
 * the game in which they were, and in the report that they were reading there. Home lies beneath, and shows when the group is theirs no more.
 */
export function reopenConversation(): void {
  const interrupted = openConversations.consumeInterrupted()
  const report = takePersistedProps(reportDetailPage)
  if (!interrupted || !navigator.wasInterrupted || GlobalAppLinkUtils.pendingLink) return
  const conversation = page(
    (interrupted.isGame ? groupChatGamePage : groupChatMessagePage).name,
    async () => {
      const [isPassedBy] = await Promise.all([hasTappedMessage(), startHome()])
      const { findConversation } = await import('./home/findConversation')
      // Whoever has tapped a notification is on the way to somewhere else, and reads nothing here.
      const View = isPassedBy ? undefined : await findConversation(interrupted.imGroupId)
      if (!View) navigator.removeWithRoutesAbove(entry)
      return View ?? (() => null)
    },
    { isAnimated: false },
  )
  const closed = conversation.open()
  const entry = navigator.top!
  void closed.then(openConversations.add(interrupted))
  if (report) void reportDetailPage.open(report)
}

import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { consumePersistedProps } from '../core/navigator/persistProps'
import { GlobalAppLinkUtils } from '../links/GlobalAppLinkUtils'
import { hasTappedPushMessage } from '../platform/notifications/tappedPushMessage'
import { openConversations } from '../routes/openConversations'
import { chatPage, gameRoomPage, reportPage } from '../routes/pages'
import { loadHomeAndStartServices } from './homePage'

/**
 * After a reload, or after the phone has killed the app to free memory, reopens the conversation or game that the user
 * was in, and the report they were reading there. The home page is underneath, and shows if the user has left the
 * group.
 */
export function reopenConversation(): void {
  const lastConversation = openConversations.consumeInterrupted()
  const lastReport = consumePersistedProps(reportPage)
  if (!lastConversation || !navigator.wasInterrupted || GlobalAppLinkUtils.pendingLink) return
  const conversationPage = page(
    (lastConversation.isGame ? gameRoomPage : chatPage).name,
    async () => {
      const [hasTappedNotification] = await Promise.all([hasTappedPushMessage(), loadHomeAndStartServices()])
      const { loadConversationView } = await import('./home/loadConversationView')
      // A tapped notification opens another page, so this conversation must not be rendered and marked as read.
      const View = hasTappedNotification ? undefined : await loadConversationView(lastConversation.imGroupId)
      if (!View) navigator.removeWithRoutesAbove(entry)
      return View ?? (() => null)
    },
    { isAnimated: false },
  )
  const closed = conversationPage.open()
  const entry = navigator.top!
  const removeFromStack = openConversations.add(lastConversation)
  void closed.then(removeFromStack)
  if (lastReport) void reportPage.open(lastReport)
}

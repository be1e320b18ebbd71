// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { openConversations } from '../routes/openConversations'
import { reopenConversation } from './reopenConversation'

vi.mock('./homePage', () => ({ loadHomeAndStartServices: async () => {} }))
// A view has to come back here, since reopenConversation removes its page when there is none.
vi.mock('./home/loadConversationView', () => ({ loadConversationView: async () => () => null }))

test.each([
  ['nothing', '/MainTabPage /GroupChatMessagePage'],
  // Opens another page, so the conversation's new messages must stay unread.
  ['a notification', '/MainTabPage'],
])('after a restart with %s tapped, the open pages are %s', async (tapped, routes) => {
  vi.stubGlobal('caches', {
    open: async () => ({ match: async () => (tapped === 'nothing' ? undefined : new Response()) }),
  })
  // Without a conversation to resume or an interrupted navigator, reopenConversation returns
  // before opening anything.
  openConversations.add({ imGroupId: '1', isGame: false })
  history.replaceState({ depth: 1 }, '')
  page('/MainTabPage', () => () => null).openReplacingAll()
  reopenConversation()
  // The page opens at once and is removed only after its loader's awaits, so checking earlier
  // would still find it in the notification case.
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(navigator.stack.map(({ name }) => name).join(' ')).toBe(routes)
})

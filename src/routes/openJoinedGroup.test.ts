// @vitest-environment jsdom
import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { navigator, type Route } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { AgoraLogic } from '../im/AgoraLogic'
import { openTestAgora, testConversation } from '../im/testing/openTestAgora'
import { openJoinedGroup } from './openJoinedGroup'

const page = (name: string): Route => ({ name, kind: 'page', render: () => null })

test.each([
  ['waits', () => {}, '/Home /GroupChatMessagePage'],
  ['goes back to the first page', () => navigator.pop(), '/Home /GroupChatMessagePage'],
  ['answers a call', () => void navigator.push(page('/Call')), '/Home /Report /Call'],
  [
    'signs out',
    () => {
      // `openJoinedGroup` looks up `AgoraLogic` only after its second check that the user is still
      // here, so signing out ends it before that.
      locator.delete(AgoraLogic)
      navigator.replaceAll(page('/LoginPage'))
    },
    '/LoginPage',
  ],
])('a user who %s while a joined group loads ends up at $2', async (_, act, pages) => {
  const { client } = await openTestAgora([testConversation('1')])
  navigator.replaceAll(page('/Home'))
  void navigator.push(page('/Report'))
  // Not awaited yet, so that `act` runs while the call is still pending. The client goes online
  // only after that.
  const opened = openJoinedGroup({ third_chat_group_id: '1' })
  act()
  client.goOnline()
  await opened
  expect(navigator.stack.map(({ name }) => name).join(' ')).toBe(pages)
  // The loading state has to be cleared in every case, also when the user has moved on and no
  // group is opened.
  expect(LoadingUtil.loadStayType).toBeUndefined()
})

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
  ['has gone back to the first page', () => navigator.pop(), '/Home /GroupChatMessagePage'],
  ['is in a call', () => void navigator.push(page('/Call')), '/Home /Report /Call'],
  [
    'has signed out',
    () => {
      locator.delete(AgoraLogic)
      navigator.replaceAll(page('/LoginPage'))
    },
    '/LoginPage',
  ],
])('whoever %s meanwhile is then at the right place', async (_, turn, places) => {
  const { client } = await openTestAgora([testConversation('1')])
  navigator.replaceAll(page('/Home'))
  void navigator.push(page('/Report'))
  const opened = openJoinedGroup({ third_chat_group_id: '1' })
  turn()
  client.goOnline()
  await opened
  expect(navigator.stack.map(({ name }) => name).join(' ')).toBe(places)
  expect(LoadingUtil.loadStayType).toBeUndefined()
})

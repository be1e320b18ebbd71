import { beforeAll, expect, test, vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { openTestAgora, testConversation } from '../../im/testing/openTestAgora'
import { S } from '../../l10n/S'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { forwardMessages } from '../../model/message/messageCalls'
import { ImError, ImErrorCode } from '../../platform/im/ImClient'
import { ShareController } from './ShareController'

beforeAll(() => S.load('en'))

const reportMessage = new GroupChatMessageModel({
  content: 'Night trains',
  content_type: 6,
  payload: { shareUrl: 'https://a.test/r?x=1' },
})
const game = { group_type: 10 }

async function openController(isCard: boolean) {
  locator.delete(StorageService)
  const conversations = [testConversation('1'), testConversation('2'), testConversation('3', game)]
  const test = await openTestAgora(conversations, [[forwardMessages, () => ({ success: false })]])
  locator.put(AnalyticsManager, () => new AnalyticsManager())
  test.client.goOnline()
  await vi.waitFor(() => expect(test.agora.conversationList).toHaveLength(3))
  const sent = () =>
    test.client.localMessages.map(({ conversationId, body }) => {
      const { content, payload } = JSON.parse(body.params.app_customexts!)
      return [conversationId, content, payload?.shareUrl]
    })
  return { ...test, sent, controller: new ShareController(reportMessage, isCard) }
}
const createRefusal = () => new ImError(ImErrorCode.refused, 'No')

test('a card and the words about it go to each group once, whatever fails on the way', async () => {
  const { controller, client, sent } = await openController(true)
  const [one, two] = controller.filteredGroups
  expect(controller.filteredGroups).toHaveLength(2)
  controller.toggleGroup(one!)
  controller.toggleGroup(two!)
  controller.setNote('Look')
  const link = 'https://a.test/r?x=1&sender=1001'

  // The first card is refused, then the words for the second group.
  client.nextErrors.set('send', createRefusal())
  expect(await controller.sendToSelectedGroups()).toBe(false)
  expect(sent()).toEqual([
    [two!.imGroupId, 'Night trains', link],
    [two!.imGroupId, 'Look', undefined],
  ])
  expect(controller.selectedGroups).toEqual([one])

  expect(await controller.sendToSelectedGroups()).toBe(true)
  expect(sent().slice(2)).toEqual([
    [one!.imGroupId, 'Night trains', link],
    [one!.imGroupId, 'Look', undefined],
  ])
  expect(new ShareController(reportMessage, true).recentForwards).toHaveLength(2)

  // One more is tapped while it goes out.
  controller.toggleGroup(one!)
  const sending = controller.sendToSelectedGroups()
  controller.toggleGroup(two!)
  expect(await sending).toBe(false)
  expect(controller.selectedGroups).toEqual([two])
})

test('a message that the back end did not forward can be sent again', async () => {
  const { controller } = await openController(false)
  const [group] = controller.filteredGroups
  expect(await controller.sendToGroup(group!)).toBe(false)
  expect(controller.isSent(group!)).toBe(false)
})

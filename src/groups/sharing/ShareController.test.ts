/*
 * Tests sending through a ShareController against a test messaging client and a back end whose
 * forward request always fails. One test covers cards, which go out through the client as separate
 * card and note messages; the other covers forwarding, which uses the back end. Each test opens
 * its own controller and conversations.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { openTestAgora, testConversation } from '../../im/testing/openTestAgora'
import { S } from '../../l10n/S'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { forwardMessages } from '../../model/message/messageEndpoints'
import { ImError, ImErrorCode } from '../../platform/im/ImClient'
import { ShareController } from './ShareController'

beforeAll(() => S.load('en'))

const reportMessage = new GroupChatMessageModel({
  content: 'Night trains',
  content_type: 6,
  payload: { shareUrl: 'https://a.test/r?x=1' },
})
/**
 * Games can't be shared to, so this third conversation must be missing from `filteredGroups`.
 */
const game = { group_type: 10 }

async function openController(isCard: boolean) {
  // Keeps a storage service registered by an earlier test from being shared with this one.
  locator.delete(StorageService)
  const conversations = [testConversation('1'), testConversation('2'), testConversation('3', game)]
  const testAgora = await openTestAgora(conversations, [[forwardMessages, () => ({ success: false })]])
  locator.put(AnalyticsManager, () => new AnalyticsManager())
  testAgora.client.goOnline()
  // The controller copies the conversation list when it is constructed, so all three conversations
  // have to be there first.
  await vi.waitFor(() => expect(testAgora.agora.conversationList).toHaveLength(3))
  const getSentMessages = () =>
    testAgora.client.localMessages.map(({ conversationId, body }) => {
      // A note carries no payload, so its third element is undefined, while a card has its link
      // there.
      const { content, payload } = JSON.parse(body.params.app_customexts!)
      return [conversationId, content, payload?.shareUrl]
    })
  return { ...testAgora, getSentMessages, controller: new ShareController(reportMessage, isCard) }
}
const createError = () => new ImError(ImErrorCode.refused, 'No')

test('retrying a failed share sends the card and its note to each group only once', async () => {
  const { controller, client, getSentMessages } = await openController(true)
  const [firstGroup, secondGroup] = controller.filteredGroups
  expect(controller.filteredGroups).toHaveLength(2)
  controller.toggleGroup(firstGroup!)
  controller.toggleGroup(secondGroup!)
  controller.setNote('Look')
  // The sent link gains the sender's ID. It is joined with `&` because the original URL already
  // has a query.
  const link = 'https://a.test/r?x=1&sender=1001'

  // The card for the first group is rejected.
  client.nextErrors.set('send', createError())
  // The groups are served side by side, so the second one gets both its card and its note although
  // the first one fails.
  expect(await controller.sendToSelectedGroups()).toBe(false)
  expect(getSentMessages()).toEqual([
    [secondGroup!.imGroupId, 'Night trains', link],
    [secondGroup!.imGroupId, 'Look', undefined],
  ])
  expect(controller.selectedGroups).toEqual([firstGroup])

  // Just the first group is still selected, so exactly two messages follow the first two.
  expect(await controller.sendToSelectedGroups()).toBe(true)
  expect(getSentMessages().slice(2)).toEqual([
    [firstGroup!.imGroupId, 'Night trains', link],
    [firstGroup!.imGroupId, 'Look', undefined],
  ])
  // `recentForwards` is read once per controller, so a new one is needed to see the groups just
  // used.
  expect(new ShareController(reportMessage, true).recentForwards).toHaveLength(2)

  // Another group is selected while the message is being sent.
  controller.toggleGroup(firstGroup!)
  // The groups to send to are fixed synchronously in this call. The second group, toggled
  // afterwards, is not served but stays selected, which makes the result false.
  const sending = controller.sendToSelectedGroups()
  controller.toggleGroup(secondGroup!)
  expect(await sending).toBe(false)
  expect(controller.selectedGroups).toEqual([secondGroup])
})

test('a message that the back end failed to forward isn’t marked as sent', async () => {
  const { controller } = await openController(false)
  const [group] = controller.filteredGroups
  expect(await controller.sendToGroup(group!)).toBe(false)
  expect(controller.isSent(group!)).toBe(false)
})

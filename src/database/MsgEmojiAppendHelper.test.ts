/*
 * Switches between two accounts on one open database to show who sees which reactions.
 */
import { expect, test } from 'vitest'
import { signInTestUser } from '../core/testing/signInTestUser'
import { MsgEmojiAppend } from './MsgEmojiAppend'
import { MsgEmojiAppendHelper } from './MsgEmojiAppendHelper'
import { openTestDatabase } from './testing/testDatabase'

const love = { emojiId: 1, emojiType: 'emotion' }
const sad = { emojiId: 4, emojiType: 'emotion' }

test('stores one row per message, and returns the reactions only to the user who made them', async () => {
  const manager = await openTestDatabase()
  const reactions = new MsgEmojiAppendHelper(manager)
  // Reads as whoever is signed in at the time of the call.
  const mine = async (groupId = 'g') =>
    (await reactions.findByMessageIdAndGroupAgoraId('m', groupId))?.emojisFromMe

  signInTestUser('ana')
  // Started together on purpose. The transactions run one after another in this order, so the last
  // update wins and no second row appears.
  await Promise.all([
    reactions.updateEmojisFromMe([love], 'g', 'm'),
    reactions.updateEmojisFromMe([], 'g', 'm'),
    reactions.updateEmojisFromMe([sad], 'g', 'm'),
  ])
  expect(await mine()).toEqual([sad])
  expect(await mine('G')).toBeUndefined()

  signInTestUser('ben')
  expect(await mine()).toBeUndefined()
  await reactions.updateEmojisFromMe([love], 'g', 'm')
  expect(await mine()).toEqual([love])

  signInTestUser('ana')
  // Ben's update replaced the only row of this message, so Ana's reactions are gone, not just
  // hidden.
  expect(await mine()).toBeUndefined()
  expect(await manager.collection(MsgEmojiAppend).count()).toBe(1)
})

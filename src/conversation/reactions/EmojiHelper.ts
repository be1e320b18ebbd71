import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../../database/DBManager'
import type { Emoji } from '../../database/MsgEmojiAppend'
import { MsgEmojiAppendHelper } from '../../database/MsgEmojiAppendHelper'
import type { ImGroupId } from '../../model/group/ids'

/** Reaction emojis by name. An emoji's index is its id. */
export const reactionKeys = [
  'likes',
  'love',
  'found_funny',
  'were_surprised',
  'were_sad',
  'were_angry',
] as const
export type ReactionKey = (typeof reactionKeys)[number]

/**
 * The user's own reactions, as stored on this device. Message and group ids are those of the messaging service. If the
 * database fails, there are no reactions.
 */
export const EmojiHelper = {
  /** Returns the emoji id of the user's reaction to a message. */
  async getSelectedIndexFromIsar(imMessageId: string, imGroupId: ImGroupId): Promise<number | undefined> {
    try {
      const row = await store().findByMessageIdAndGroupAgoraId(imMessageId, imGroupId)
      return emojiIdOf(row?.emojisFromMe?.[0])
    } catch (error) {
      inAppLogUtil.logError(`Failed to read the stored reactions: ${error}`)
      return undefined
    }
  },

  /** Returns the emoji ids of the user's reactions in a group, by message id. */
  async getGroupReactions(imGroupId: ImGroupId): Promise<Map<string, number | undefined>> {
    try {
      const rows = await store().findByGroupAgoraId(imGroupId)
      return new Map(rows.map(({ messageId, emojisFromMe }) => [messageId, emojiIdOf(emojisFromMe?.[0])]))
    } catch (error) {
      inAppLogUtil.logError(`Failed to read the stored reactions: ${error}`)
      return new Map()
    }
  },

  /** Pass undefined to remove the reaction. */
  async saveReaction(emojiId: number | undefined, imMessageId: string, imGroupId: ImGroupId): Promise<void> {
    const emojis = emojiId === undefined ? [] : [{ emojiId, emojiType: 'emotion' }]
    try {
      await store().updateEmojisFromMe(emojis, imGroupId, imMessageId)
    } catch (error) {
      inAppLogUtil.logError(`Failed to store the reaction: ${error}`)
    }
  },
}

const store = () => new MsgEmojiAppendHelper(locator.find(DBManager))

/** Older database rows contain the emoji's name instead of its id. */
function emojiIdOf(emoji: Emoji | undefined): number | undefined {
  if (!emoji) return undefined
  if (emoji.emojiId in reactionKeys) return emoji.emojiId
  const id = reactionKeys.indexOf(emoji.emojiType as ReactionKey)
  return id < 0 ? undefined : id
}

import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../../database/DBManager'
import type { Emoji } from '../../database/MsgEmojiAppend'
import { MsgEmojiAppendHelper } from '../../database/MsgEmojiAppendHelper'
import type { ImGroupId } from '../../model/group/ids'

/** The faces by name; the place of each is its id. */
export const emojiKeys = ['likes', 'love', 'found_funny', 'were_surprised', 'were_sad', 'were_angry'] as const
export type EmojiKey = (typeof emojiKeys)[number]

/**
 * The user's own reactions, as this phone keeps them. Messages and groups go by their ids in the messaging service.
 * A phone that keeps nothing counts as one without reactions.
 */
export const EmojiHelper = {
  /** The face that the user has given a message. */
  async getSelectedIndexFromIsar(imMessageId: string, imGroupId: ImGroupId): Promise<number | undefined> {
    try {
      const row = await store().findByMessageIdAndGroupAgoraId(imMessageId, imGroupId)
      return emojiIdOf(row?.emojisFromMe?.[0])
    } catch (error) {
      inAppLogUtil.logError(`The stored reactions can't be read: ${error}`)
      return undefined
    }
  },

  /** The user's faces in a group, by message. */
  async getGroupReactions(imGroupId: ImGroupId): Promise<Map<string, number | undefined>> {
    try {
      const rows = await store().findByGroupAgoraId(imGroupId)
      return new Map(rows.map(({ messageId, emojisFromMe }) => [messageId, emojiIdOf(emojisFromMe?.[0])]))
    } catch (error) {
      inAppLogUtil.logError(`The stored reactions can't be read: ${error}`)
      return new Map()
    }
  },

  /** Undefined takes the reaction back. */
  async saveReaction(emojiId: number | undefined, imMessageId: string, imGroupId: ImGroupId): Promise<void> {
    const emojis = emojiId === undefined ? [] : [{ emojiId, emojiType: 'emotion' }]
    try {
      await store().updateEmojisFromMe(emojis, imGroupId, imMessageId)
    } catch (error) {
      inAppLogUtil.logError(`The reaction is not stored: ${error}`)
    }
  },
}

const store = () => new MsgEmojiAppendHelper(locator.find(DBManager))

/** Older rows name the face. */
function emojiIdOf(emoji: Emoji | undefined): number | undefined {
  if (!emoji) return undefined
  if (emoji.emojiId in emojiKeys) return emoji.emojiId
  const id = emojiKeys.indexOf(emoji.emojiType as EmojiKey)
  return id < 0 ? undefined : id
}

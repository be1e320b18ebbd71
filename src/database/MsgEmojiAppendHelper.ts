/*
 * Keeps one row per message in a group and shows it only to the user it belongs to. Lookups of the
 * stored row ignore the user, because a write has to find and replace another account's row too.
 * Each write does its lookup and its change in one transaction, so that parallel calls can't both
 * insert.
 */
import { Dexie } from 'dexie'
import { currentUserId } from '../core/currentUserId'
import type { DBManager } from './DBManager'
import { type Emoji, MsgEmojiAppend } from './MsgEmojiAppend'

/** The signed-in user's reactions. Ignores those of other accounts on this phone. */
export class MsgEmojiAppendHelper {
  constructor(private readonly manager: DBManager) {}

  async findByMessageIdAndGroupAgoraId(
    messageId: string,
    groupAgoraId: string,
  ): Promise<MsgEmojiAppend | undefined> {
    // Read before the await, so the result fits the account that asked, even if it changes
    // meanwhile.
    const userId = currentUserId()
    const row = await this.findStoredRow(messageId, groupAgoraId)
    return row?.userId === userId ? row : undefined
  }

  async findByGroupAgoraId(groupAgoraId: string): Promise<MsgEmojiAppend[]> {
    const userId = currentUserId()
    // The range spans each possible message id within one group.
    return this.manager
      .collection(MsgEmojiAppend)
      .where('[groupAgoraId+messageId]')
      .between([groupAgoraId, Dexie.minKey], [groupAgoraId, Dexie.maxKey])
      .filter((row) => row.userId === userId)
      .toArray()
  }

  /** Stores a user's reactions to a message. Replaces the message's row, even if it belongs to another account. */
  async insertOrUpdate(row: MsgEmojiAppend): Promise<MsgEmojiAppend> {
    return this.manager.transaction(MsgEmojiAppend, async () => {
      const stored = await this.findStoredRow(row.messageId, row.groupAgoraId)
      if (stored) row.id = stored.id
      return this.manager.addOrUpdate(row)
    })
  }

  async updateEmojisFromMe(
    emojis: Emoji[],
    groupAgoraId: string,
    messageId: string,
  ): Promise<MsgEmojiAppend> {
    const userId = currentUserId()
    return this.manager.transaction(MsgEmojiAppend, async () => {
      const stored = await this.findStoredRow(messageId, groupAgoraId)
      // Another account's row isn't reused, so none of its reactions carry over. `insertOrUpdate`
      // then gives the new row the old id.
      const row = stored?.userId === userId ? stored : new MsgEmojiAppend({ messageId, groupAgoraId, userId })
      row.emojisFromMe = emojis
      return this.insertOrUpdate(row)
    })
  }

  private findStoredRow(messageId: string, groupAgoraId: string): Promise<MsgEmojiAppend | undefined> {
    return this.manager.collection(MsgEmojiAppend).get({ groupAgoraId, messageId })
  }
}

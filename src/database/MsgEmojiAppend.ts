import { missingInteger } from '../core/json/missingInteger'

export interface Emoji {
  emojiId: number
  emojiType: string
}

export interface EmojiCounts extends Emoji {
  count: number
}

/**
 * A user's own reactions to a message. Each message has only one row, for the last account on this phone that reacted.
 */
export class MsgEmojiAppend {
  id = missingInteger
  messageId = ''
  groupAgoraId = ''
  groupId?: string
  emojis: EmojiCounts[] = []
  userId?: string
  userAgoraId?: string
  emojisFromMe?: Emoji[]

  constructor(values: Partial<MsgEmojiAppend> = {}) {
    Object.assign(this, values)
  }
}

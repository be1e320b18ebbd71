import { unsetInteger } from '../core/json/unsetInteger'

export interface Emoji {
  emojiId: number
  emojiType: string
}

export interface EmojiCounts extends Emoji {
  count: number
}

/** A user's own reaction to a message. There is one row a message: it belongs to whoever reacted last here. */
export class MsgEmojiAppend {
  id = unsetInteger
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

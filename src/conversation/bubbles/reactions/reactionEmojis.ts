import { S } from '../../../l10n/S'
import type { SvgName } from '../../../ui/pictures/SvgName'
import { type EmojiKey, emojiKeys } from '../../reactions/EmojiHelper'

/** What the faces look like, and what they say to those who don't see them. */
export const reactionEmojis: Record<EmojiKey, { icon: SvgName; name: () => string }> = {
  likes: { icon: 'news_zan_blue', name: () => S.current.likes },
  love: { icon: 'news_xin', name: () => S.current.love },
  found_funny: { icon: 'news_xiao', name: () => S.current.foundThisFunny },
  were_surprised: { icon: 'news_o', name: () => S.current.wereSurprised },
  were_sad: { icon: 'news_ku', name: () => S.current.wereSad },
  were_angry: { icon: 'news_nu', name: () => S.current.wereAngry },
}

/** What is said of a face of this id; empty for one of a later version. */
export const getReactionName = (id: number): string => {
  const key = emojiKeys[id]
  return key ? reactionEmojis[key].name() : ''
}

/** A face by its id; a plain thumb for one of a later version. */
export const getReactionIcon = (id: number): SvgName => {
  const key = emojiKeys[id]
  return key ? reactionEmojis[key].icon : 'news_zan'
}

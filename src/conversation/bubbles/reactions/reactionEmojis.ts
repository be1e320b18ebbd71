import { S } from '../../../l10n/S'
import type { SvgName } from '../../../ui/pictures/SvgName'
import { type ReactionKey, reactionKeys } from '../../reactions/EmojiHelper'

/** Icons of the reactions, and their names for screen readers. */
export const reactionEmojis: Record<ReactionKey, { icon: SvgName; name: () => string }> = {
  likes: { icon: 'news_zan_blue', name: () => S.current.likes },
  love: { icon: 'news_xin', name: () => S.current.love },
  found_funny: { icon: 'news_xiao', name: () => S.current.foundThisFunny },
  were_surprised: { icon: 'news_o', name: () => S.current.wereSurprised },
  were_sad: { icon: 'news_ku', name: () => S.current.wereSad },
  were_angry: { icon: 'news_nu', name: () => S.current.wereAngry },
}

/** Returns the name for screen readers, or an empty string for an emoji of a later app version. */
export const getReactionName = (id: number): string => {
  const key = reactionKeys[id]
  return key ? reactionEmojis[key].name() : ''
}

/** Returns the icon, or a plain thumbs-up for an emoji of a later app version. */
export const getReactionIcon = (id: number): SvgName => {
  const key = reactionKeys[id]
  return key ? reactionEmojis[key].icon : 'news_zan'
}

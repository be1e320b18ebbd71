import { S } from '../../../l10n/S'
import type { PictureName } from '../../../ui/pictures/PictureName'
import { type EmojiKey, emojiKeys } from '../../reactions/EmojiHelper'

/** What the faces look like, and what they say to those who don't see them. */
export const faces: Record<EmojiKey, { icon: PictureName; name: () => string }> = {
  likes: { icon: 'news_zan_blue', name: () => S.current.likes },
  love: { icon: 'news_xin', name: () => S.current.love },
  found_funny: { icon: 'news_xiao', name: () => S.current.foundThisFunny },
  were_surprised: { icon: 'news_o', name: () => S.current.wereSurprised },
  were_sad: { icon: 'news_ku', name: () => S.current.wereSad },
  were_angry: { icon: 'news_nu', name: () => S.current.wereAngry },
}

/** What is said of a face of this id; empty for one of a later version. */
export const faceName = (id: number): string => {
  const key = emojiKeys[id]
  return key ? faces[key].name() : ''
}

/** A face by its id; a plain thumb for one of a later version. */
export const faceIcon = (id: number): PictureName => {
  const key = emojiKeys[id]
  return key ? faces[key].icon : 'news_zan'
}

/*
 * Chooses how one message appears in the list. The message and the type of room give a kind, which
 * is looked up in two tables: the first wraps the bubble in the sender's frame, the second renders
 * it bare. A hidden kind renders nothing, and a kind found in neither table ends as an update
 * notice.
 */
import { observer } from 'mobx-react-lite'
import type { ComponentType } from 'react'
import { useConversation } from '../Conversation'
import { type BubbleKind, bubbleKind } from './bubbleKind'
import { GroupChatTextFileItem } from './file/GroupChatTextFileItem'
import type { BubbleProps } from './frame/BubbleProps'
import { GroupChatBaseUserInfoItem } from './frame/GroupChatBaseUserInfoItem'
import { GroupChatShareItem } from './GroupChatShareItem'
import { GroupChatSystemItem } from './GroupChatSystemItem'
import { GroupChatZorviTemplateItem } from './GroupChatZorviTemplateItem'
import { GroupChatZovriResultWidget } from './GroupChatZovriResultWidget'
import { GameInnerItem } from './game/GameInnerItem'
import { GameAigcImageItem, GameAigcVideoItem, GameImageItem, GameVideoItem } from './game/GameMediaItems'
import { GameIntroduceItem, GameNarratorItem, GameNpcItem } from './game/GameNarration'
import { GameCharacterItem, GameInviteItem, GameLockItem, GameSystemItem } from './game/GameNotices'
import { GroupChatTextAudioItem } from './text/GroupChatTextAudioItem'
import { GroupChatTextItem } from './text/GroupChatTextItem'

/** Bubbles shown with their sender. Kinds in neither table need a newer version of the app. */
const bubblesWithSender: Partial<Record<BubbleKind, ComponentType<BubbleProps>>> = {
  text: GroupChatTextItem,
  spokenText: GroupChatTextAudioItem,
  files: GroupChatTextFileItem,
  share: GroupChatShareItem,
  template: GroupChatZorviTemplateItem,
  forwardedProduct: GroupChatZovriResultWidget,
  gameCard: GameInnerItem,
  gameImages: GameImageItem,
  gameVideos: GameVideoItem,
}

/**
 * A product appears here without a sender, while a forwarded one uses the same widget in the table
 * above, inside the sender's frame.
 */
const bubblesWithoutSender: Partial<Record<BubbleKind, ComponentType<BubbleProps>>> = {
  system: GroupChatSystemItem,
  product: GroupChatZovriResultWidget,
  gameNarrator: GameNarratorItem,
  gameCharacter: GameNpcItem,
  gameIntroduction: GameIntroduceItem,
  gameInvitation: GameInviteItem,
  gameProfile: GameCharacterItem,
  gameCredits: GameLockItem,
  gameNotice: GameSystemItem,
  generatedImage: GameAigcImageItem,
  generatedVideo: GameAigcVideoItem,
  generatedFirstFrame: GameAigcVideoItem,
}

/** A row of the message list. Renders the right kind of bubble for the message. */
export const GroupChatMessageItem = observer(function GroupChatMessageItem({ message }: BubbleProps) {
  const { isGameRoom } = useConversation()
  const kind = bubbleKind(message, isGameRoom)
  // Has to come before the lookups: hidden is in neither table, so it would otherwise show up as
  // an update notice.
  if (kind === 'hidden') return null
  const BubbleWithSender = bubblesWithSender[kind]
  if (BubbleWithSender) {
    return (
      <GroupChatBaseUserInfoItem message={message}>
        <BubbleWithSender message={message} />
      </GroupChatBaseUserInfoItem>
    )
  }
  const BubbleWithoutSender = bubblesWithoutSender[kind]
  // Both tables are partial, so a new kind that is added to neither still compiles and lands here.
  // The flag makes the notice appear even if the message has no content.
  return BubbleWithoutSender ? (
    <BubbleWithoutSender message={message} />
  ) : (
    <GroupChatSystemItem message={message} isUpdateNotice />
  )
})

import { observer } from 'mobx-react-lite'
import type { ComponentType } from 'react'
import { useConversation } from '../Conversation'
import { type BubbleKind, bubbleKind } from './bubbleKind'
import { GroupChatTextFileItem } from './file/GroupChatTextFileItem'
import type { BodyProps } from './frame/BodyProps'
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

/** In the frame, with who says it; what is in neither table is for a later version of the app. */
const framed: Partial<Record<BubbleKind, ComponentType<BodyProps>>> = {
  text: GroupChatTextItem,
  spokenText: GroupChatTextAudioItem,
  files: GroupChatTextFileItem,
  share: GroupChatShareItem,
  template: GroupChatZorviTemplateItem,
  forwardedProduct: GroupChatZovriResultWidget,
  gameCard: GameInnerItem,
  gamePhotos: GameImageItem,
  gameFilms: GameVideoItem,
}

const frameless: Partial<Record<BubbleKind, ComponentType<BodyProps>>> = {
  system: GroupChatSystemItem,
  product: GroupChatZovriResultWidget,
  gameNarrator: GameNarratorItem,
  gameCharacter: GameNpcItem,
  gameIntroduction: GameIntroduceItem,
  gameInvitation: GameInviteItem,
  gameProfile: GameCharacterItem,
  gameCredits: GameLockItem,
  gameNotice: GameSystemItem,
  madePicture: GameAigcImageItem,
  madeFilm: GameAigcVideoItem,
  madeFirstFrame: GameAigcVideoItem,
}

/** One row of the message list: finds the bubble that shows the message. */
export const GroupChatMessageItem = observer(function GroupChatMessageItem({ message }: BodyProps) {
  const { isGameRoom } = useConversation()
  const kind = bubbleKind(message, isGameRoom)
  if (kind === 'hidden') return null
  const Framed = framed[kind]
  if (Framed) {
    return (
      <GroupChatBaseUserInfoItem message={message}>
        <Framed message={message} />
      </GroupChatBaseUserInfoItem>
    )
  }
  const Frameless = frameless[kind]
  return Frameless ? (
    <Frameless message={message} />
  ) : (
    <GroupChatSystemItem message={message} isUpdateNotice />
  )
})

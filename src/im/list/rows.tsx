/*
 * Draws a row of the conversation list for each kind of `ShownGroup`. `GroupRow` picks a component
 * by the kind, that component gets a `Chat` from what it has, and all of them end in `Row`, which
 * puts tap and long press around `ChatItem`. The `zorvi` row becomes a live one as soon as the
 * assistant's conversation is in the list.
 */
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { JumpUtils } from '../../chat/JumpUtils'
import { showFailToast } from '../../core/feedback/toastUtil'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { useLongPress } from '../../ui/widgets/useLongPress'
import type { AgoraLogic } from '../AgoraLogic'
import type { IsarGroupChat } from '../IsarGroupChat'
import { GroupType } from '../readGroupExtension'
import type { ListedConversation } from '../store/GroupStore'
import { type Chat, keptChat, liveChat, newZorviChat } from './Chat'
import { ChatItem } from './ChatItem'
import { openGroupMenu } from './menu/openGroupMenu'
import styles from './rows.module.css'

/** The assistant's own chat, a conversation, or a group as it was at the end of the last run. */
export type ShownGroup = 'zorvi' | ListedConversation | IsarGroupChat

/**
 * The field `id` is what marks a live conversation, here and in `GroupRow`. If `IsarGroupChat`
 * were given an `id`, stored groups would pass for live ones.
 */
export function idOf(group: ShownGroup): string {
  if (group === 'zorvi') return group
  return 'id' in group ? group.id : group.groupAgoraId
}

export function GroupRow({ agora, group }: { agora: AgoraLogic; group: ShownGroup }) {
  if (group === 'zorvi') return <ZorviRow agora={agora} />
  if ('id' in group) return <LiveRow agora={agora} conversation={group} />
  return <KeptRow agora={agora} group={group} />
}

interface LiveRowProps {
  agora: AgoraLogic
  conversation: ListedConversation
}

const LiveRow = observer(function LiveRow({ agora, conversation }: LiveRowProps) {
  // Called while this observer renders, so that what is read from `agora` for this conversation is
  // tracked and a change redraws the row.
  const chat = liveChat(agora, conversation)
  const hasMenu = chat.type !== GroupType.persona && !chat.isZorvi
  return (
    <Row
      chat={chat}
      onTap={() => void JumpUtils.jumpToGroupChat(conversation.id, chat.name, chat.isZorvi)}
      onLongPress={hasMenu ? (row) => openGroupMenu(agora, conversation.id, row) : undefined}
    />
  )
})

/** The user's own chat with the assistant. Its place is kept while it is being made, at the first sign-in. */
const ZorviRow = observer(function ZorviRow({ agora }: { agora: AgoraLogic }) {
  const conversation = agora.conversationList.find(({ id }) => id === agora.zorviGroupId)
  // Until the conversation exists the row gets no `onTap`, as there is no group id to jump to.
  return conversation ? <LiveRow agora={agora} conversation={conversation} /> : <Row chat={newZorviChat} />
})

/** Before the messaging client has answered. */
const KeptRow = observer(function KeptRow({ agora, group }: { agora: AgoraLogic; group: IsarGroupChat }) {
  const open = () => {
    if (agora.appKey === '') showFailToast('Chat Server not init')
    else void JumpUtils.jumpToGroupChat(group.groupAgoraId, group.groupName)
  }
  return <Row chat={keptChat(group)} onTap={open} />
})

interface RowProps {
  chat: Chat
  onTap?: () => void
  onLongPress?: ((row: HTMLElement) => void) | undefined
}

function Row({ chat, onTap, onLongPress }: RowProps): ReactNode {
  return (
    <TapHigh
      className={`${styles.row} ${chat.isPinned ? styles.pinned : ''}`}
      onTap={onTap}
      {...useLongPress(onLongPress)}
    >
      <ChatItem chat={chat} />
    </TapHigh>
  )
}

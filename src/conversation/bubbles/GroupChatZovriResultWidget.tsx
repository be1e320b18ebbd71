/*
 * Shows a result as a card with reactions, and adds a long-press menu unless the message is a
 * retweet. The outer component decides about the menu, while the inner one picks a document card
 * or a media card from the body's kind. Tapping a media card opens its URL in the viewer.
 */
import { observer } from 'mobx-react-lite'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import { useConversation } from '../Conversation'
import { DocumentCard } from './DocumentCard'
import type { BubbleProps } from './frame/BubbleProps'
import { openMessageMenu } from './frame/bubbleActions'
import { useLongPressMenu } from './frame/useLongPressMenu'
import styles from './GroupChatZovriResultWidget.module.css'
import { getAspectRatio, MediaCard } from './MediaCard'
import { openInMediaViewer } from './openInMediaViewer'
import { WithReactions } from './reactions/WithReactions'

/**
 * A report, slides, an image or a video by the assistant. When forwarded, the frame around the member's message
 * provides the long-press menu.
 */
export const GroupChatZovriResultWidget = observer(function GroupChatZovriResultWidget({
  message,
}: BubbleProps) {
  const conversation = useConversation()
  // Called before the check for a retweet, since hooks can't be conditional. A retweet just leaves
  // these props unused.
  const longPressProps = useLongPressMenu((card) => void openMessageMenu(card, message, conversation))
  const card = (
    <WithReactions message={message}>
      <Card message={message} />
    </WithReactions>
  )
  if (message.message_type === GroupChatMessageType.retweet) return card
  return (
    <div className={styles.row} {...longPressProps}>
      {card}
    </div>
  )
})

/**
 * An observer of its own, because MobX tracks only what a component reads during its own render,
 * and the body is read here.
 */
const Card = observer(function Card({ message }: BubbleProps) {
  const conversation = useConversation()
  const { body } = message
  if (body.kind === 'report' || body.kind === 'slides')
    return <DocumentCard message={message} document={body} />
  // Other kinds leave the reactions wrapper without a card.
  if (body.kind !== 'image' && body.kind !== 'video') return null
  const { url, coverUrl, title, size } = body
  return (
    <MediaCard
      imageUrl={coverUrl}
      videoUrl={body.kind === 'video' ? url : undefined}
      aspectRatio={getAspectRatio(size)}
      title={title}
      onTap={() => openInMediaViewer(conversation, url)}
    />
  )
})

import { observer } from 'mobx-react-lite'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import { useConversation } from '../Conversation'
import { DocumentCard } from './DocumentCard'
import type { BodyProps } from './frame/BodyProps'
import { openBubbleActions } from './frame/bubbleActions'
import { useHeldBubble } from './frame/useHeldBubble'
import styles from './GroupChatZovriResultWidget.module.css'
import { MediaCard, ratioOf } from './MediaCard'
import { openMedia } from './openMedia'
import { WithReactions } from './reactions/WithReactions'

/** A report, slides or a design by the assistant. Forwarded, it stands in the bubble of whoever forwards it. */
export const GroupChatZovriResultWidget = observer(function GroupChatZovriResultWidget({
  message,
}: BodyProps) {
  const conversation = useConversation()
  const hold = useHeldBubble((card) => void openBubbleActions(card, message, conversation))
  const card = (
    <WithReactions message={message}>
      <Card message={message} />
    </WithReactions>
  )
  if (message.message_type === GroupChatMessageType.retweet) return card
  return (
    <div className={styles.row} {...hold}>
      {card}
    </div>
  )
})

const Card = observer(function Card({ message }: BodyProps) {
  const conversation = useConversation()
  const { body } = message
  if (body.kind === 'report' || body.kind === 'slides')
    return <DocumentCard message={message} document={body} />
  if (body.kind !== 'photo' && body.kind !== 'film') return null
  const { url, still, title, size } = body
  return (
    <MediaCard
      image={still}
      film={body.kind === 'film' ? url : undefined}
      ratio={ratioOf(size)}
      title={title}
      onTap={() => openMedia(conversation, url)}
    />
  )
})

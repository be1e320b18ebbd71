import { observer } from 'mobx-react-lite'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { Markdown } from '../../../ui/markdown/Markdown'
import { streamIdleTimeout } from '../../../ui/markdown/useIsStreaming'
import { AutoLinkedText } from '../../../ui/widgets/text/AutoLinkedText'
import { CommonRichText } from '../../../ui/widgets/text/CommonRichText'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import { buildMentionTextSpan } from './buildMentionTextSpan'
import { RangeStyledText } from './RangeStyledText'
import styles from './TextBubble.module.css'

/** More than any ten lines hold: what lies beyond is not even laid out. */
const maxBubbleLength = 4000

/** What a message says, cut after ten lines. What lies behind "View all" goes on growing with the answer. */
export const MessageText = observer(function MessageText({ message }: BubbleProps) {
  const { isGameRoom } = useConversation()
  const { isByAssistant: isAnswer } = message
  if (isAnswer && isGameRoom && message.style) {
    return <RangeStyledText text={message.content} styles={message.style} />
  }
  const Text = isAnswer ? AssistantText : MemberText
  const size = isGameRoom ? 14 : 16
  return (
    <CommonRichText
      className={isGameRoom ? styles.small : styles.text}
      maxLines={isGameRoom ? 100 : 10}
      isTruncated={message.content.length > maxBubbleLength}
      fullContent={
        <div className={isAnswer ? styles.page : undefined}>
          <Text message={message} size={size} />
        </div>
      }
    >
      <Text message={message} size={size} maxLength={maxBubbleLength} />
    </CommonRichText>
  )
})

/** Also drawn apart from the conversation, in the reading view. */
interface TextProps extends BubbleProps {
  size: number
  maxLength?: number
}

/** By the assistant. */
const AssistantText = observer(function Answer({ message, maxLength }: TextProps) {
  const { content, arrivedAt } = message
  // Not when it is drawn anew later, as for "View all".
  const hasJustBegun = performance.now() - arrivedAt < streamIdleTimeout
  return <Markdown text={truncateText(content, maxLength)} fullText={content} isJustStarted={hasJustBegun} />
})

/** By a member. */
const MemberText = observer(function Words({ message, size, maxLength }: TextProps) {
  const mentioned = getMentionedUsers(message)
  return (
    <div className={styles.words}>
      <AutoLinkedText text={truncateText(message.content, maxLength)}>
        {(text) => buildMentionTextSpan(text, mentioned, size)}
      </AutoLinkedText>
    </div>
  )
})

/** It ends with a whole word, where there are blanks. */
const truncateText = (text: string, length = text.length) =>
  text.length > length ? text.slice(0, length).replace(/\s\S{0,40}$|$/, '…') : text

/** Older messages name one person in a field of its own. */
function getMentionedUsers({ mention_user: user, mention_users: users = [] }: GroupChatMessageModel) {
  return user && !users.some(({ id }) => id === user.id) ? [...users, user] : users
}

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

/** More than fits into ten lines. Longer text is cut, to save the browser from laying it out. */
const maxBubbleLength = 4000

/**
 * The text of a message, truncated after ten lines. The full text behind "View all" keeps growing with a streamed
 * answer.
 */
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

/** For components that are also rendered in the full-text view, where `useConversation()` isn't available. */
interface TextProps extends BubbleProps {
  size: number
  maxLength?: number
}

const AssistantText = observer(function AssistantText({ message, maxLength }: TextProps) {
  const { content, arrivedAt } = message
  // False if the message is rendered later, for example by "View all".
  const hasJustBegun = performance.now() - arrivedAt < streamIdleTimeout
  return <Markdown text={truncateText(content, maxLength)} fullText={content} isJustStarted={hasJustBegun} />
})

const MemberText = observer(function MemberText({ message, size, maxLength }: TextProps) {
  const mentionedUsers = getMentionedUsers(message)
  return (
    <div className={styles.words}>
      <AutoLinkedText text={truncateText(message.content, maxLength)}>
        {(text) => buildMentionTextSpan(text, mentionedUsers, size)}
      </AutoLinkedText>
    </div>
  )
})

/** Cuts after a whole word, if the text contains spaces. */
const truncateText = (text: string, length = text.length) =>
  text.length > length ? text.slice(0, length).replace(/\s\S{0,40}$|$/, '…') : text

/** Older messages contain a single mentioned user, in `mention_user`. */
function getMentionedUsers({ mention_user: user, mention_users: users = [] }: GroupChatMessageModel) {
  return user && !users.some(({ id }) => id === user.id) ? [...users, user] : users
}

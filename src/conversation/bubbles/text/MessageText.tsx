import { observer } from 'mobx-react-lite'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { Markdown } from '../../../ui/markdown/Markdown'
import { growthPause } from '../../../ui/markdown/useIsGrowing'
import { CommonRichText } from '../../../ui/widgets/text/CommonRichText'
import { TextWithLinks } from '../../../ui/widgets/text/TextWithLinks'
import { useConversation } from '../../Conversation'
import type { BodyProps } from '../frame/BodyProps'
import { buildMentionTextSpan } from './buildMentionTextSpan'
import { RangeStyledText } from './RangeStyledText'
import styles from './TextBody.module.css'

/** More than any ten lines hold: what lies beyond is not even laid out. */
const longestInBubble = 4000

/** What a message says, cut after ten lines. What lies behind "View all" goes on growing with the answer. */
export const MessageText = observer(function MessageText({ message }: BodyProps) {
  const { isGameRoom } = useConversation()
  const { isByAssistant: isAnswer } = message
  if (isAnswer && isGameRoom && message.style) {
    return <RangeStyledText text={message.content} styles={message.style} />
  }
  const Text = isAnswer ? Answer : Words
  const size = isGameRoom ? 14 : 16
  return (
    <CommonRichText
      className={isGameRoom ? styles.small : styles.text}
      maxLines={isGameRoom ? 100 : 10}
      isShortened={message.content.length > longestInBubble}
      whole={
        <div className={isAnswer ? styles.page : undefined}>
          <Text message={message} size={size} />
        </div>
      }
    >
      <Text message={message} size={size} length={longestInBubble} />
    </CommonRichText>
  )
})

/** Also drawn apart from the conversation, in the reading view. */
interface TextProps extends BodyProps {
  size: number
  length?: number
}

/** By the assistant. */
const Answer = observer(function Answer({ message, length }: TextProps) {
  const { content, arrivedAt } = message
  // Not when it is drawn anew later, as for "View all".
  const hasJustBegun = performance.now() - arrivedAt < growthPause
  return <Markdown text={beginning(content, length)} whole={content} hasJustBegun={hasJustBegun} />
})

/** By a member. */
const Words = observer(function Words({ message, size, length }: TextProps) {
  const mentioned = mentionsIn(message)
  return (
    <div className={styles.words}>
      <TextWithLinks text={beginning(message.content, length)}>
        {(text) => buildMentionTextSpan(text, mentioned, size)}
      </TextWithLinks>
    </div>
  )
})

/** It ends with a whole word, where there are blanks. */
const beginning = (text: string, length = text.length) =>
  text.length > length ? text.slice(0, length).replace(/\s\S{0,40}$|$/, '…') : text

/** Older messages name one person in a field of its own. */
function mentionsIn({ mention_user: user, mention_users: users = [] }: GroupChatMessageModel) {
  return user && !users.some(({ id }) => id === user.id) ? [...users, user] : users
}

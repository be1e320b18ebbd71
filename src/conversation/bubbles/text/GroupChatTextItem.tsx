/*
 * Places the source chip after the `WithReactions` wrapper, not inside it, so reactions apply to
 * the bubble alone. A search result without links shows no chip, because `GroupChatWebLink` then
 * renders nothing.
 */
import { observer } from 'mobx-react-lite'
import type { BubbleProps } from '../frame/BubbleProps'
import { WithReactions } from '../reactions/WithReactions'
import { GroupChatWebLink } from '../search/GroupChatWebLink'
import { TextBubble } from './TextBubble'

/** A text message. Search results also show their sources. */
export const GroupChatTextItem = observer(function GroupChatTextItem({ message }: BubbleProps) {
  return (
    <>
      <WithReactions message={message} isOnBubble>
        <TextBubble message={message} />
      </WithReactions>
      {message.body.kind === 'search' && <GroupChatWebLink message={message} />}
    </>
  )
})

import { observer } from 'mobx-react-lite'
import type { BodyProps } from '../frame/BodyProps'
import { WithReactions } from '../reactions/WithReactions'
import { GroupChatWebLink } from '../search/GroupChatWebLink'
import { TextBody } from './TextBody'

/** What somebody wrote. */
export const GroupChatTextItem = observer(function GroupChatTextItem({ message }: BodyProps) {
  return (
    <>
      <WithReactions message={message} endsInBubble>
        <TextBody message={message} />
      </WithReactions>
      {message.body.kind === 'search' && <GroupChatWebLink message={message} />}
    </>
  )
})

import { observer } from 'mobx-react-lite'
import type { BodyProps } from '../frame/BodyProps'

/** News, a report or slides that somebody shares. */
export const GroupChatShareItem = observer(function GroupChatShareItem({ message }: BodyProps) {
  return <p>{message.content}</p>
})

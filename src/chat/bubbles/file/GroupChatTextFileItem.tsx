import { observer } from 'mobx-react-lite'
import type { BodyProps } from '../frame/BodyProps'

/** Photos, with or without a text. */
export const GroupChatTextFileItem = observer(function GroupChatTextFileItem({ message }: BodyProps) {
  return <p>{message.content}</p>
})

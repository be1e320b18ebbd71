import { observer } from 'mobx-react-lite'
import type { BodyProps } from '../frame/BodyProps'

/** A report, slides or a design by the assistant. */
export const GroupChatZovriResultWidget = observer(function GroupChatZovriResultWidget({
  message,
}: BodyProps) {
  return <p>{message.payload?.title}</p>
})

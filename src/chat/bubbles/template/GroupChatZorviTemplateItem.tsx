import { observer } from 'mobx-react-lite'
import type { BodyProps } from '../frame/BodyProps'

/** What a template has made, or a template that somebody shares. */
export const GroupChatZorviTemplateItem = observer(function GroupChatZorviTemplateItem({
  message,
}: BodyProps) {
  return <p>{message.payload?.template_name}</p>
})

import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import type { BodyProps } from '../frame/BodyProps'

/** A notice in the middle of the conversation. */
export const GroupChatSystemItem = observer(function GroupChatSystemItem({
  message,
  isUpdateNotice,
}: BodyProps & { isUpdateNotice?: boolean }) {
  return <p>{isUpdateNotice ? S.current.thisMessageRequiresTheLatestVersion : message.content}</p>
})

import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { locator } from '../../../core/ServiceLocator'
import { S } from '../../../l10n/S'
import type { ImGroupId } from '../../../model/group/ids'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { BottomSheet } from '../../../ui/dialogs/BottomSheet'
import { Awaited } from '../../../ui/widgets/Awaited'
import { GroupMemberAvatar } from '../../../ui/widgets/images/GroupMemberAvatar'
import { PictureIcon } from '../../../ui/widgets/PictureIcon'
import { ContactPersonDatabaseController } from '../../../user/ContactPersonDatabaseController'
import { MessageLikeController } from '../../reactions/MessageLikeController'
import { faceIcon, faceName } from './faces'
import styles from './MessageLikeBottomDisplayWidget.module.css'

interface Props {
  message: GroupChatMessageModel
  imGroupId: ImGroupId
}

/** Who has reacted to a message, and how. */
export const MessageLikeBottomDisplayWidget = observer(function MessageLikeBottomDisplayWidget({
  message,
  imGroupId,
}: Props) {
  const [reactions] = useState(() => MessageLikeController.instance)
  const [contacts] = useState(() => locator.maybeFind(ContactPersonDatabaseController))
  useEffect(() => () => reactions.forgetVoters(), [reactions])
  const load = () => reactions.getUserVote(imGroupId, message.imMessageId ?? '')

  return (
    <BottomSheet className={styles.sheet}>
      <h2>{S.current.reactions}</h2>
      <Awaited isKnown={reactions.messageVotes !== undefined} load={load}>
        <ul>
          {reactions.messageVotes?.map(({ user_id, username, avatar_url, vote_type }) => (
            <li key={user_id}>
              <GroupMemberAvatar avatarUrl={avatar_url ?? ''} width={32} height={32} radius={4} />
              <span>{contacts?.remarkNameOf(user_id) || username}</span>
              <span role="img" aria-label={faceName(vote_type ?? 0)}>
                <PictureIcon name={faceIcon(vote_type ?? 0)} size={24} />
              </span>
            </li>
          ))}
        </ul>
      </Awaited>
    </BottomSheet>
  )
})

/*
 * Shows a bottom sheet with everyone who reacted to a message, each with avatar, name and emoji.
 * Loading goes through the shared reaction controller: the sheet requests the votes, and as an
 * observer it renders again once the controller holds them. A reaction without a type is shown as
 * the one with id 0.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { locator } from '../../../core/ServiceLocator'
import { S } from '../../../l10n/S'
import type { ImGroupId } from '../../../model/group/ids'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { BottomSheet } from '../../../ui/dialogs/BottomSheet'
import { AsyncContent } from '../../../ui/widgets/AsyncContent'
import { GroupMemberAvatar } from '../../../ui/widgets/images/GroupMemberAvatar'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { ContactPersonDatabaseController } from '../../../user/ContactPersonDatabaseController'
import { MessageLikeController } from '../../reactions/MessageLikeController'
import styles from './MessageLikeBottomDisplayWidget.module.css'
import { getReactionIcon, getReactionName } from './reactionEmojis'

interface Props {
  message: GroupChatMessageModel
  imGroupId: ImGroupId
}

/** Lists who has reacted to a message, and with which emoji. */
export const MessageLikeBottomDisplayWidget = observer(function MessageLikeBottomDisplayWidget({
  message,
  imGroupId,
}: Props) {
  const [reactions] = useState(() => MessageLikeController.instance)
  // Contacts are optional. Without them, or if the user has given a person no remark name or an
  // empty one, the list shows the username.
  const [contacts] = useState(() => locator.maybeFind(ContactPersonDatabaseController))
  // The voters live in the shared controller and outlast this sheet, so they are cleared when it
  // closes. Otherwise the next sheet could start with the voters of another message.
  useEffect(() => () => reactions.clearVoters(), [reactions])
  // The result is read from `messageVotes`, which also decides whether the content counts as
  // loaded.
  const load = () => reactions.getUserVote(imGroupId, message.imMessageId ?? '')

  return (
    <BottomSheet className={styles.sheet}>
      <h2>{S.current.reactions}</h2>
      <AsyncContent isLoaded={reactions.messageVotes !== undefined} load={load}>
        <ul>
          {reactions.messageVotes?.map(({ user_id, username, avatar_url, vote_type }) => (
            <li key={user_id}>
              <GroupMemberAvatar avatarUrl={avatar_url ?? ''} width={32} height={32} radius={4} />
              <span>{contacts?.remarkNameOf(user_id) || username}</span>
              <span role="img" aria-label={getReactionName(vote_type ?? 0)}>
                <SvgIcon name={getReactionIcon(vote_type ?? 0)} size={24} />
              </span>
            </li>
          ))}
        </ul>
      </AsyncContent>
    </BottomSheet>
  )
})

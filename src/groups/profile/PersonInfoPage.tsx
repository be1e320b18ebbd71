import { assistantId, type GroupChatMentionUserModel } from '../../model/message/GroupChatMentionUserModel'
import { BottomSheet } from '../../ui/dialogs/BottomSheet'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import styles from './PersonInfoPage.module.css'

/** Who somebody is. */
export function PersonInfoPage({ person }: { person: GroupChatMentionUserModel }) {
  const { id, avatar_url: avatarUrl = '', username = '', usernick, user_remark: remark } = person
  const name = remark || usernick || username
  return (
    <BottomSheet className={styles.card}>
      <GroupMemberAvatar
        avatarUrl={avatarUrl}
        width={88}
        height={88}
        radius={20}
        isAssistant={id === assistantId}
      />
      <h2>{name}</h2>
      {username !== name && <p>{username}</p>}
    </BottomSheet>
  )
}

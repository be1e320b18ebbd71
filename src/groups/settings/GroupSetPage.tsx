import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { ask } from '../../core/api/ask'
import type { GroupChat } from '../../model/group/GroupChat'
import { getGroupUsers } from '../../model/group/groupCalls'
import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { personInfoPage } from '../personInfoPage'
import styles from './GroupSetPage.module.css'

/** Who is in the group. */
export const GroupSetPage = observer(function GroupSetPage({ group }: { group: GroupChat }) {
  const { imGroupId, name } = group
  const [members, setMembers] = useState<readonly GroupUserBean[]>([])
  useEffect(() => {
    void ask(getGroupUsers, { group_id: imGroupId }).then(({ answer }) => setMembers(answer?.users ?? []))
  }, [imGroupId])
  return (
    <>
      <ComAppBar title={name} />
      <ul className={styles.members}>
        {members.map((member) => (
          <li key={member.id}>
            <button type="button" onClick={() => void personInfoPage.open({ person: member })}>
              <GroupMemberAvatar
                avatarUrl={member.avatar_url ?? ''}
                width={48}
                height={48}
                radius={4}
                isAssistant={member.id === assistantId}
              />
              <span>{member.remark_name || member.usernick || member.username}</span>
            </button>
          </li>
        ))}
      </ul>
    </>
  )
})

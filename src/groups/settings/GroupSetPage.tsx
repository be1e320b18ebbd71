import { useEffect, useState } from 'react'
import { ApiProvider } from '../../core/ApiProvider'
import { JsonFields } from '../../core/json/JsonFields'
import { locator } from '../../core/ServiceLocator'
import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import { GroupUserBean } from '../../model/person/GroupUserBean'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { openPersonInfoPage } from '../openPersonInfoPage'
import styles from './GroupSetPage.module.css'

/** Who is in the group. */
export function GroupSetPage({ imGroupId, groupName }: { imGroupId: string; groupName: string }) {
  const [members, setMembers] = useState<readonly GroupUserBean[]>([])
  useEffect(() => {
    const query = { group_id: imGroupId }
    void locator
      .find(ApiProvider)
      .get('/api/group_chat/group_users', { query })
      .then(({ status, body }) => {
        if (status === 200) setMembers((new JsonFields(body).list('users') ?? []).map(GroupUserBean.fromJson))
      })
  }, [imGroupId])
  return (
    <>
      <ComAppBar title={groupName} />
      <ul className={styles.members}>
        {members.map((member) => (
          <li key={member.id}>
            <button type="button" onClick={() => openPersonInfoPage(member)}>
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
}

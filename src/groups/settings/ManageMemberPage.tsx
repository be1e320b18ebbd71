import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { personInfoPage } from '../../routes/pages'
import { askToConfirm } from '../../ui/dialogs/askToConfirm'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { LongList } from '../../ui/widgets/lists/LongList'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { TwoLines } from '../../ui/widgets/text/TwoLines'
import type { GroupChatSetLogic } from './GroupChatSetLogic'
import styles from './ManageMemberPage.module.css'

/** Where the owner sends people away. */
export const ManageMemberPage = observer(function ManageMemberPage({ logic }: { logic: GroupChatSetLogic }) {
  const { group } = logic
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.manageMembers} />
      <div className={styles.members}>
        <LongList items={group.people} keyOf={({ id = '' }) => id} rowHeight={64}>
          {(member) => (
            <div className={styles.member}>
              <TapHigh
                className={styles.person}
                onTap={() => void personInfoPage.open({ person: member, group })}
              >
                <GroupMemberAvatar avatarUrl={member.avatar_url ?? ''} width={40} height={40} radius={20} />
                <TwoLines title={member.username} detail={member.user_phone} />
              </TapHigh>
              <RoleWidget logic={logic} member={member} />
            </div>
          )}
        </LongList>
      </div>
    </div>
  )
})

interface RoleProps {
  logic: GroupChatSetLogic
  member: GroupUserBean
}

const RoleWidget = observer(function RoleWidget({ logic, member }: RoleProps) {
  if (logic.isMemberGroupOwner(member)) return <span className={styles.owner}>{S.current.owner}</span>
  if (!logic.canEditMemberRole(member)) return null
  const remove = async () => {
    const content = S.current.removeGroupMembersUsernick(member.usernick || member.username || '')
    if (await askToConfirm({ content, confirmText: S.current.remove })) await logic.removeMember(member)
  }
  return (
    <TapHigh className={styles.remove} onTap={() => void remove()}>
      {S.current.remove}
    </TapHigh>
  )
})

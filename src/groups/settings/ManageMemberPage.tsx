/*
 * Lists the group's `humanMembers`, each with an area that opens the profile and a trailing part
 * that depends on roles. The owner gets a label, and other members get a remove button if the user
 * owns the group. Removing asks for confirmation and then goes through the shared settings logic.
 * That takes the member out of the observed group, so the row disappears without further work
 * here.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { memberProfilePage } from '../../routes/pages'
import { askToConfirm } from '../../ui/dialogs/askToConfirm'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { VirtualList } from '../../ui/widgets/lists/VirtualList'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { ListItemText } from '../../ui/widgets/text/ListItemText'
import type { GroupChatSetLogic } from './GroupChatSetLogic'
import styles from './ManageMemberPage.module.css'

/** Lets the group's owner remove members. */
export const ManageMemberPage = observer(function ManageMemberPage({ logic }: { logic: GroupChatSetLogic }) {
  const { group } = logic
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.manageMembers} />
      <div className={styles.members}>
        <VirtualList items={group.humanMembers} getKey={({ id = '' }) => id} rowHeight={64}>
          {(member) => (
            <div className={styles.member}>
              <TapHigh
                className={styles.person}
                onTap={() => void memberProfilePage.open({ person: member, group })}
              >
                <GroupMemberAvatar avatarUrl={member.avatar_url ?? ''} width={40} height={40} radius={20} />
                <ListItemText title={member.username} detail={member.user_phone} />
              </TapHigh>
              <RoleWidget logic={logic} member={member} />
            </div>
          )}
        </VirtualList>
      </div>
    </div>
  )
})

interface RoleProps {
  logic: GroupChatSetLogic
  member: GroupUserBean
}

const RoleWidget = observer(function RoleWidget({ logic, member }: RoleProps) {
  // Has to come before the next check, which also turns owners away and would leave them without
  // their label.
  if (logic.isMemberGroupOwner(member)) return <span className={styles.owner}>{S.current.owner}</span>
  if (!logic.canEditMemberRole(member)) return null
  const remove = async () => {
    // Prefers the alias used in this group, and falls back to the user name if the alias is empty.
    const content = S.current.removeGroupMembersUsernick(member.usernick || member.username || '')
    // Needs no error handling here, because `removeMember` gives its own feedback and leaves the
    // list alone if the request fails.
    if (await askToConfirm({ content, confirmText: S.current.remove })) await logic.removeMember(member)
  }
  return (
    <TapHigh className={styles.remove} onTap={() => void remove()}>
      {S.current.remove}
    </TapHigh>
  )
})

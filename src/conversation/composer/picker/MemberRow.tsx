/*
 * Renders one tappable user with avatar, name and email, and keeps no state: the caller passes the
 * name to display and decides what a tap does.
 */
import { assistantId } from '../../../model/message/GroupChatMentionUserModel'
import type { GroupUserBean } from '../../../model/person/GroupUserBean'
import { resolveLegacyAssetUrl } from '../../../ui/pictures/svgUrl'
import { GroupMemberAvatar } from '../../../ui/widgets/images/GroupMemberAvatar'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { ListItemText } from '../../../ui/widgets/text/ListItemText'
import styles from './MemberRow.module.css'

interface Props {
  user: GroupUserBean
  name: string
  /**
   * Empty for the assistant and for users without an email.
   */
  email: string
  /** Undefined until a user is picked. Then every row shows whether it is selected. */
  isSelected: boolean | undefined
  onTap: () => void
}

export function MemberRow({ user, name, email, isSelected, onTap }: Props) {
  // The mark is tested against undefined and not for truthiness, because false has to show the
  // icon for an unselected row. The assistant is recognized by its id alone.
  return (
    <TapHigh className={styles.row} onTap={onTap}>
      <span className={styles.avatar}>
        <GroupMemberAvatar
          avatarUrl={resolveLegacyAssetUrl(user.avatar_url ?? '')}
          width={40}
          height={40}
          radius={6.5}
          isAssistant={user.id === assistantId}
        />
        {isSelected !== undefined && (
          <SvgIcon
            className={styles.mark}
            name={isSelected ? 'ic_group_find_select' : 'ic_group_find_un_select'}
            size={18}
          />
        )}
      </span>
      <ListItemText title={name} detail={email} />
    </TapHigh>
  )
}

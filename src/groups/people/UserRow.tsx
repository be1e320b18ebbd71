import type { ReactNode } from 'react'
import { S } from '../../l10n/S'
import type { SearchUserBean } from '../../model/person/SearchUserBean'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { ListItemText } from '../../ui/widgets/text/ListItemText'
import styles from './UserRow.module.css'

interface Props {
  user: SearchUserBean
  /** Shown at the end of the row. */
  children: ReactNode
  onTap?: (() => void) | undefined
  isChecked?: boolean
}

/** A user who can be invited or added as a contact. */
export function UserRow({ user, children, onTap, isChecked }: Props) {
  const { avatar_url = '', user_name, appUserName = '' } = user
  return (
    <TapHigh
      className={styles.row}
      onTap={onTap}
      {...(isChecked !== undefined && { role: 'checkbox', 'aria-checked': isChecked })}
    >
      <GroupMemberAvatar avatarUrl={avatar_url} width={40} height={40} radius={4} />
      <ListItemText title={user_name || appUserName} detail={subtitleOf(user)} />
      {children}
    </TapHigh>
  )
}

/** Phone number or email address, so that the right user can be recognized. */
function subtitleOf(user: SearchUserBean): string {
  const { un_create, isLocal = true, user_phone, registration_credential } = user
  if (un_create) return S.current.accountNotCreatedYet
  const credential = isLocal ? '' : user.show_registration_credential
  return credential || user_phone || registration_credential || ''
}

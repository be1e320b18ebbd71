import type { ReactNode } from 'react'
import { S } from '../../l10n/S'
import type { SearchUserBean } from '../../model/person/SearchUserBean'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { ListItemText } from '../../ui/widgets/text/ListItemText'
import styles from './UserRow.module.css'

interface Props {
  user: SearchUserBean
  /** At the end of the row. */
  children: ReactNode
  onTap?: (() => void) | undefined
  isChecked?: boolean
}

/** Somebody who can be invited. */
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

/** By what the user may know them. */
function subtitleOf(person: SearchUserBean): string {
  const { un_create, isLocal = true, user_phone, registration_credential } = person
  if (un_create) return S.current.accountNotCreatedYet
  const shown = isLocal ? '' : person.show_registration_credential
  return shown || user_phone || registration_credential || ''
}

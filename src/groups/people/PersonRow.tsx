/*
 * Draws a person as a tappable row with avatar, name and a second line, followed by whatever the
 * caller passes as children. The second line is the first non-empty detail that `subtitleOf`
 * finds.
 */
import type { ReactNode } from 'react'
import { S } from '../../l10n/S'
import type { SearchUserBean } from '../../model/person/SearchUserBean'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { TwoLines } from '../../ui/widgets/text/TwoLines'
import styles from './PersonRow.module.css'

interface Props {
  person: SearchUserBean
  /** At the end of the row. */
  children: ReactNode
  onTap?: (() => void) | undefined
  /**
   * If left out, the row has no checkbox role; `false` makes it an unchecked checkbox.
   */
  isChecked?: boolean
}

/** Somebody who can be invited. */
export function PersonRow({ person, children, onTap, isChecked }: Props) {
  const { avatar_url = '', user_name, appUserName = '' } = person
  return (
    <TapHigh
      className={styles.row}
      onTap={onTap}
      {...(isChecked !== undefined && { role: 'checkbox', 'aria-checked': isChecked })}
    >
      <GroupMemberAvatar avatarUrl={avatar_url} width={40} height={40} radius={4} />
      <TwoLines title={user_name || appUserName} detail={subtitleOf(person)} />
      {children}
    </TapHigh>
  )
}

/** By what the user may know them. */
function subtitleOf(person: SearchUserBean): string {
  // A missing `isLocal` counts as true, so `show_registration_credential` is used only when it is
  // explicitly false. Empty strings are skipped like missing values: with an empty phone number,
  // `registration_credential` is shown.
  const { un_create, isLocal = true, user_phone, registration_credential } = person
  if (un_create) return S.current.accountNotCreatedYet
  const shown = isLocal ? '' : person.show_registration_credential
  return shown || user_phone || registration_credential || ''
}

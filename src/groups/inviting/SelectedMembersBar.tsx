/*
 * Shows the selection held by InvitePeopleLogic as a row of buttons, each of which removes its
 * user when tapped. The bar has no copy of the selection; it remembers just the previous count, to
 * tell an addition from a removal.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { S } from '../../l10n/S'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import type { InvitePeopleLogic } from './InvitePeopleLogic'
import styles from './SelectedMembersBar.module.css'

/** The selected members. Scrolls to the one that was added last. */
export const SelectedMembersBar = observer(function SelectedMembersBar({
  logic,
}: {
  logic: InvitePeopleLogic
}) {
  const { selectedMembers } = logic
  const list = useRef<HTMLUListElement>(null)
  const count = selectedMembers.length
  const previousCount = useRef(0)
  // Runs after the new item is in the DOM, so `scrollWidth` includes it. Going from 2 to 3 members
  // scrolls to the end; going from 3 to 2 leaves the position alone.
  useEffect(() => {
    const element = list.current
    if (element && count > previousCount.current) {
      element.scrollTo({ left: element.scrollWidth, behavior: 'smooth' })
    }
    previousCount.current = count
  }, [count])

  return (
    <ul ref={list} className={styles.bar} data-purpose={S.current.selectMembers}>
      {selectedMembers.map((user) => {
        // `||` also passes over empty strings, not just missing names.
        const name = user.user_name || user.appUserName || user.user_phone
        return (
          <li key={user.user_id}>
            <button
              type="button"
              aria-label={`${S.current.remove} ${name}`}
              onClick={() => logic.toggleMemberSelected(user)}
            >
              <GroupMemberAvatar avatarUrl={user.avatar_url ?? ''} width={40} height={40} radius={4} />
              <SvgIcon className={styles.remove} name="close" size={16} />
              <span>{name}</span>
            </button>
          </li>
        )
      })}
    </ul>
  )
})

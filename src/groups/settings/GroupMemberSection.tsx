import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { invitePeoplePage, personInfoPage } from '../../routes/pages'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { LongList } from '../../ui/widgets/lists/LongList'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { manageMemberPage } from '../pages'
import type { GroupChatSetLogic } from './GroupChatSetLogic'
import styles from './GroupMemberSection.module.css'

/** Two rows of five; a larger group unfolds. */
const folded = 10

/** Who is in the group, and the ways to let people in and out. */
export const GroupMemberSection = observer(function GroupMemberSection({
  logic,
}: {
  logic: GroupChatSetLogic
}) {
  const { group, canCurrentUserEditRole } = logic
  const [isExpanded, setExpanded] = useState(false)
  const actions = canCurrentUserEditRole ? (['add', 'remove'] as const) : (['add'] as const)
  const { people } = group
  const isLarge = people.length + actions.length > folded
  const shown = isLarge && !isExpanded ? people.slice(0, folded - actions.length) : people

  return (
    <section className={styles.section}>
      <LongList
        items={[...shown, ...actions]}
        keyOf={(cell) => (typeof cell === 'string' ? cell : (cell.id ?? ''))}
        rowHeight={76}
        columns={5}
      >
        {(cell) => {
          if (cell === 'add')
            return (
              <Action
                name={S.current.add}
                sign="M12 5v14M5 12h14"
                onTap={() => void invitePeoplePage.open({ group })}
              />
            )
          if (cell === 'remove') {
            return (
              <Action
                name={S.current.remove}
                sign="M5 12h14"
                onTap={() => void manageMemberPage.open({ logic })}
              />
            )
          }
          return <MemberCell member={cell} onTap={() => void personInfoPage.open({ person: cell, group })} />
        }}
      </LongList>
      {isLarge && (
        <button type="button" className={styles.more} onClick={() => setExpanded(!isExpanded)}>
          {isExpanded ? S.current.hide : S.current.moreGroupMembers}
          <PictureIcon
            className={isExpanded ? styles.turned : styles.arrow}
            name="ic_process_down"
            size={14}
          />
        </button>
      )}
    </section>
  )
})

interface MemberProps {
  member: GroupUserBean
  onTap: () => void
}

const MemberCell = observer(function MemberCell({ member, onTap }: MemberProps) {
  const name = locator.find(ContactPersonDatabaseController).nameOf(member)
  return (
    <Cell name={name} onTap={onTap}>
      <GroupMemberAvatar avatarUrl={member.avatar_url ?? ''} width={48} height={48} radius={8} />
    </Cell>
  )
})

interface ActionProps {
  name: string
  /** Drawn into a square of 24. */
  sign: string
  onTap: () => void
}

const Action = ({ sign, ...cell }: ActionProps) => (
  <Cell {...cell}>
    <svg className={styles.sign} viewBox="0 0 24 24" aria-hidden>
      <path d={sign} />
    </svg>
  </Cell>
)

const Cell = ({ name, onTap, children }: { name: string; onTap: () => void; children: ReactNode }) => (
  <button type="button" className={styles.cell} onClick={onTap}>
    {children}
    <span>{name}</span>
  </button>
)

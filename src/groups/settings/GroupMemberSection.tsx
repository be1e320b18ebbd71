/*
 * Shows the members in a grid of five columns, followed by cells for adding and, if the user owns
 * the group, removing people. One list holds three kinds of cell: objects are members, strings are
 * actions and numbers are placeholders that shimmer until the members arrive. When members and
 * actions together exceed ten cells, the grid is cut to two rows and a button toggles the rest. A
 * minimum height, worked out once on the first render, holds the space meanwhile.
 */
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { invitePeoplePage, memberProfilePage } from '../../routes/pages'
import { scaledLength } from '../../ui/look/scaledLength'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { VirtualList } from '../../ui/widgets/lists/VirtualList'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { removeMembersPage } from '../pages'
import type { GroupChatSetLogic } from './GroupChatSetLogic'
import styles from './GroupMemberSection.module.css'

/** Two rows of five. Larger groups can be expanded. */
const collapsedCellCount = 10
const columns = 5
/** In design units, like `expandButtonHeight`. */
const rowHeight = 76
const expandButtonHeight = 40

/**
 * Seven cells need Math.ceil(7 / 5) = 2 rows, so 2 * 76 = 152. Twelve cells are cut to two rows
 * plus the button, so 152 + 40 = 192. Exactly ten cells still fit without the button.
 */
const getCollapsedHeight = (cells: number): number =>
  cells > collapsedCellCount
    ? (collapsedCellCount / columns) * rowHeight + expandButtonHeight
    : Math.ceil(cells / columns) * rowHeight

/** The group's members, with buttons to add and remove some. */
export const GroupMemberSection = observer(function GroupMemberSection({
  logic,
}: {
  logic: GroupChatSetLogic
}) {
  const { group, canCurrentUserEditRole } = logic
  const [isExpanded, setExpanded] = useState(false)
  // The literal types let TypeScript tell the actions from members and placeholders when a cell is
  // rendered.
  const actions = canCurrentUserEditRole ? (['add', 'remove'] as const) : (['add'] as const)
  // An empty list is taken to mean that the members haven't arrived yet.
  const hasLoaded = group.members.length > 0
  // One per member, without the assistant.
  const placeholders = Array.from({ length: Math.max(1, group.memberCount - 1) }, (_, index) => index)
  // There is at least one placeholder, even if `memberCount` is 0 or 1, so the grid shows that
  // something is loading.
  const members = hasLoaded ? group.humanMembers : placeholders
  // Nine members and one action make ten cells and fit. For the owner, the second action makes
  // eleven, so the grid collapses.
  const isLarge = members.length + actions.length > collapsedCellCount
  // Leaves room for the actions at the end: the owner sees eight members and two actions, others
  // nine and one. Both fill exactly two rows.
  const visibleMembers =
    isLarge && !isExpanded ? members.slice(0, collapsedCellCount - actions.length) : members
  // Reserves space until the members have loaded, so that nothing shifts. Counts two buttons, because the user may turn
  // out to own the group.
  const [reservedHeight] = useState(() => (hasLoaded ? 0 : getCollapsedHeight(placeholders.length + 2)))

  return (
    <section className={styles.section}>
      <div style={{ minHeight: scaledLength(reservedHeight) }}>
        <VirtualList
          items={[...visibleMembers, ...actions]}
          getKey={(cell) => (typeof cell === 'object' ? (cell.id ?? '') : String(cell))}
          rowHeight={rowHeight}
          columns={columns}
        >
          {(cell) => {
            // The checks go by value first and by type afterwards, so whatever passes all three
            // must be a member.
            if (cell === 'add')
              return (
                <ActionCell
                  name={S.current.add}
                  iconPath="M12 5v14M5 12h14"
                  onTap={() => void invitePeoplePage.open({ group })}
                />
              )
            if (cell === 'remove') {
              return (
                <ActionCell
                  name={S.current.remove}
                  iconPath="M5 12h14"
                  onTap={() => void removeMembersPage.open({ logic })}
                />
              )
            }
            // Placeholders are plain spans rather than buttons, since there is no profile to open
            // yet.
            if (typeof cell === 'number') {
              return (
                <span className={styles.cell}>
                  <BuildShimmerContainer width={48} height={48} radius={8} />
                </span>
              )
            }
            return (
              <MemberCell member={cell} onTap={() => void memberProfilePage.open({ person: cell, group })} />
            )
          }}
        </VirtualList>
        {isLarge && (
          <button type="button" className={styles.more} onClick={() => setExpanded(!isExpanded)}>
            {isExpanded ? S.current.hide : S.current.moreGroupMembers}
            <SvgIcon className={isExpanded ? styles.turned : styles.arrow} name="ic_process_down" size={14} />
          </button>
        )}
      </div>
    </section>
  )
})

interface MemberProps {
  member: GroupUserBean
  onTap: () => void
}

/**
 * An observer of its own, so it tracks the name and avatar that it reads. A contact that gets
 * renamed can then update its cell without redrawing the whole section.
 */
const MemberCell = observer(function MemberCell({ member, onTap }: MemberProps) {
  const name = locator.find(ContactPersonDatabaseController).displayNameOf(member)
  return (
    <Cell name={name} onTap={onTap}>
      <GroupMemberAvatar avatarUrl={member.avatar_url ?? ''} width={48} height={48} radius={8} />
    </Cell>
  )
})

interface ActionProps {
  name: string
  /** SVG path in a 24 × 24 view box. */
  iconPath: string
  onTap: () => void
}

/**
 * Hands `name` and `onTap` on to `Cell`. The drawing is hidden from screen readers, because the
 * name below it already labels the button.
 */
const ActionCell = ({ iconPath, ...cell }: ActionProps) => (
  <Cell {...cell}>
    <svg className={styles.sign} viewBox="0 0 24 24" aria-hidden>
      <path d={iconPath} />
    </svg>
  </Cell>
)

/**
 * Shared frame of members and actions, which gives both the same size and tap behaviour within the
 * grid.
 */
const Cell = ({ name, onTap, children }: { name: string; onTap: () => void; children: ReactNode }) => (
  <button type="button" className={styles.cell} onClick={onTap}>
    {children}
    <span>{name}</span>
  </button>
)

/*
 * Shows a group's members as a searchable list of checkboxes and starts a voice call with those
 * that are ticked. `GroupRtcSelectPeopleLogic` holds the search text and the selection; the page
 * reads its computed lists while rendering and, as an observer, renders again when they change.
 * Tapping Done leaves the page and hands the selected ids to `RtcLogic`.
 */
import { Observer, observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { VirtualList } from '../../ui/widgets/lists/VirtualList'
import { SearchGroupsField } from '../../ui/widgets/SearchGroupsField'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { callPage } from '../pages'
import { RtcLogic } from '../RtcLogic'
import { GroupRtcSelectPeopleLogic } from './GroupRtcSelectPeopleLogic'
import styles from './GroupRtcSelectPeoplePage.module.css'

/** Lets the user select members for a new call. */
export const GroupRtcSelectPeoplePage = observer(function GroupRtcSelectPeoplePage({
  group,
}: {
  group: GroupChat
}) {
  // Created once per mounted page, so that the selection outlives renders. A different `group`
  // passed later wouldn't reach it.
  const [logic] = useState(() => new GroupRtcSelectPeopleLogic(group))
  const { selectedMembers, filteredMembers } = logic
  // `void` keeps the promise from being returned, because React expects an effect to return a
  // cleanup function or nothing.
  useEffect(() => void logic.getGroupMembers(), [logic])
  useEffect(() => callPage.preload(), [])

  const call = () => {
    // This is the app's own `navigator`, imported above, not the browser's global.
    navigator.pop()
    // Members without an id are dropped, because the call takes ids: '7' and undefined give ['7'].
    const targets = selectedMembers.flatMap(({ id }) => id ?? [])
    void locator.find(RtcLogic).startOrJoinCall(group, targets)
  }
  const count = selectedMembers.length
  // Until members have loaded, the list doesn't count as empty, so no message flashes up. A group
  // with only the user in it does count as empty: one member, none after filtering.
  const isListEmpty = group.members.length > 0 && filteredMembers.length === 0
  return (
    <div className={styles.page}>
      <ComAppBar
        title={S.current.selectMembers}
        actions={
          <TapHigh className={styles.done} aria-disabled={count === 0} onTap={count ? call : undefined}>
            {count ? `${S.current.done} (${count})` : S.current.done}
          </TapHigh>
        }
      />
      {(!isListEmpty || logic.searchText) && (
        <ul className={styles.picked}>
          {selectedMembers.map(({ id, avatar_url = '' }) => (
            <li key={id}>
              <GroupMemberAvatar avatarUrl={avatar_url} width={48} height={48} radius={8} />
            </li>
          ))}
        </ul>
      )}
      <SearchGroupsField hintText={S.current.search} onChanged={(text) => logic.setSearchText(text)} />
      <div className={styles.members}>
        <VirtualList items={filteredMembers} getKey={({ id = '' }) => id} rowHeight={60}>
          {(member) => (
            <TapHigh
              className={styles.member}
              role="checkbox"
              aria-checked={logic.isSelected(member)}
              onTap={() => {
                // Closes the on-screen keyboard after a search.
                if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
                // The logic stores ids, so picks stay selected while a search hides their rows.
                logic.toggleMember(member)
              }}
            >
              <GroupMemberAvatar avatarUrl={member.avatar_url ?? ''} width={40} height={40} radius={8} />
              <Observer>{() => <p>{logic.displayNameOf(member)}</p>}</Observer>
              <SvgIcon name={logic.isSelected(member) ? 'groupChat_selected' : 'unselected'} size={20} />
            </TapHigh>
          )}
        </VirtualList>
        {isListEmpty && (
          <p className={styles.emptyMessage}>
            {logic.searchText ? S.current.noResult : S.current.connectWithFriendsToStartAGroupChat}
          </p>
        )}
      </div>
    </div>
  )
})

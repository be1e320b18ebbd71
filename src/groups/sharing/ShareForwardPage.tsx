/*
 * Lists the shareable groups with a search field and sends the message to one group per tap,
 * without a note. Search text, results and sending state are in the controller, and the components
 * here observe just what they read. The page stays open after a send, so the user can go on to
 * other groups.
 */
import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef } from 'react'
import { showInfoToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { KeyboardDismissOnTap } from '../../ui/widgets/KeyboardDismissOnTap'
import { VirtualList } from '../../ui/widgets/lists/VirtualList'
import { SearchGroupsField } from '../../ui/widgets/SearchGroupsField'
import { Spinner } from '../../ui/widgets/Spinner'
import { GroupAvatar } from './GroupAvatar'
import type { ShareController } from './ShareController'
import styles from './ShareForwardPage.module.css'

interface Props {
  controller: ShareController
}

/** Lists all groups, each with a button to send the message there. */
export const ShareForwardPage = observer(function ShareForwardPage({ controller }: Props) {
  return (
    <KeyboardDismissOnTap>
      <div className={styles.page}>
        <ComAppBar title={S.current.sendToTazuri} />
        <SearchGroupsField
          hintText={S.current.searchGroup}
          onChanged={(text) => controller.searchGroups(text)}
        />
        <ForwardGroupList controller={controller} />
      </div>
    </KeyboardDismissOnTap>
  )
})

/** A separate component, so that a search doesn't re-render the rest of the page. */
const ForwardGroupList = observer(function ForwardGroupList({ controller }: Props) {
  const { filteredGroups, searchText } = controller
  const list = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: shows the results of each search from the top
  useLayoutEffect(() => {
    // A layout effect runs before the browser paints, so new results never flash at the old scroll
    // position.
    list.current!.scrollTop = 0
  }, [searchText])
  // Keys are row positions, so after a search a row component may be reused for a different group.
  // That is fine as long as ForwardGroupRow keeps no state of its own and derives everything from
  // the controller.
  return (
    <div ref={list} className={styles.groups}>
      <VirtualList items={filteredGroups} getKey={(_, index) => String(index)} rowHeight={60}>
        {(group) => <ForwardGroupRow controller={controller} group={group} />}
      </VirtualList>
      {filteredGroups.length === 0 && <p className={styles.none}>{S.current.noResult}</p>}
    </div>
  )
})

interface RowProps extends Props {
  group: GroupChat
}

const ForwardGroupRow = observer(function ForwardGroupRow({ controller, group }: RowProps) {
  // Sending is tracked per group, so several rows can be busy at once and each blocks just its own
  // button.
  const isSending = controller.sendingGroups.includes(group)
  // Sent groups are never taken off the controller's list, so the button stays disabled for as
  // long as this controller is used.
  const isSent = controller.isSent(group)
  const send = async () => {
    // After a failure nothing is shown here; the button becomes active again for a retry.
    if (await controller.sendToGroup(group)) showInfoToast(S.current.sent)
  }
  return (
    <div className={`${styles.row} ${group.isPinned ? styles.pinned : ''}`}>
      <GroupAvatar avatars={group.avatars} size={40} />
      <b>{group.name}</b>
      <button type="button" disabled={isSent || isSending} onClick={() => void send()}>
        {isSending ? <Spinner size={14} /> : isSent ? S.current.sent : S.current.send}
      </button>
    </div>
  )
})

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

/** All groups; each gets the message with a tap. */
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

/** By itself: a search redraws nothing else. */
const ForwardGroupList = observer(function Groups({ controller }: Props) {
  const { filteredGroups, searchText } = controller
  const list = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is found is read from the top
  useLayoutEffect(() => {
    list.current!.scrollTop = 0
  }, [searchText])
  return (
    <div ref={list} className={styles.groups}>
      <VirtualList items={filteredGroups} getKey={(_, place) => String(place)} rowHeight={60}>
        {(group) => <ForwardGroupRow controller={controller} group={group} />}
      </VirtualList>
      {filteredGroups.length === 0 && <p className={styles.none}>{S.current.noResult}</p>}
    </div>
  )
})

interface RowProps extends Props {
  group: GroupChat
}

const ForwardGroupRow = observer(function Row({ controller, group }: RowProps) {
  const isSending = controller.sendingGroups.includes(group)
  const isSent = controller.isSent(group)
  const send = async () => {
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

import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { showInfoToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { LongList } from '../../ui/widgets/lists/LongList'
import { SearchGroupsField } from '../../ui/widgets/SearchGroupsField'
import { Spinner } from '../../ui/widgets/Spinner'
import { GroupAvatar } from './GroupAvatar'
import type { ShareController } from './ShareController'
import styles from './ShareForwardPage.module.css'

/** All groups; each gets the message with a tap. */
export const ShareForwardPage = observer(function ShareForwardPage({
  controller,
}: {
  controller: ShareController
}) {
  const { groups } = controller
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.sendToTazuri} />
      <SearchGroupsField
        hintText={S.current.searchGroup}
        onChanged={(text) => controller.searchGroups(text)}
      />
      <div className={styles.groups}>
        <LongList
          key={controller.searchText}
          items={groups}
          keyOf={({ imGroupId }) => imGroupId}
          rowHeight={60}
        >
          {(group) => <Row controller={controller} group={group} />}
        </LongList>
        {groups.length === 0 && <p className={styles.none}>{S.current.noResult}</p>}
      </div>
    </div>
  )
})

interface RowProps {
  controller: ShareController
  group: GroupChat
}

const Row = observer(function Row({ controller, group }: RowProps) {
  const [isSending, setSending] = useState(false)
  const isSent = controller.isSent(group)
  const send = async () => {
    setSending(true)
    if (await controller.sendTo(group)) showInfoToast(S.current.sent)
    setSending(false)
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

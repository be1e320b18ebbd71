/*
 * Lets the user pick groups and forwards one existing message to them in a single request. The
 * picked groups live in local state, so closing the sheet discards them. After a success the sheet
 * removes itself and a toast confirms it; after a failed result it stays open with the picks
 * intact, ready for another try.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showInfoToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { forwardMessageToGroup } from '../../im/forwardMessageToGroup'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { BottomSheet } from '../../ui/dialogs/BottomSheet'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import styles from './ForwardSheet.module.css'

/** The user's groups, to pick those that are to have the message too. */
export const ForwardSheet = observer(function ForwardSheet({ message }: { message: GroupChatMessageModel }) {
  const agora = locator.find(AgoraLogic)
  const [picked, setPicked] = useState<readonly GroupChat[]>([])
  // Groups are matched by object identity. A new array is built each time, since React ignores a
  // state update that passes the same reference. With [A, B] picked, toggling A gives [B], and
  // toggling it again gives [B, A].
  const toggle = (group: GroupChat) =>
    setPicked(picked.includes(group) ? picked.filter((other) => other !== group) : [...picked, group])
  const send = async () => {
    // Taken before the await, while this sheet is still on top. Something else may be on top when
    // the request ends, and `remove` must hit this entry.
    const sheet = navigator.top!
    LoadingUtil.show()
    const imGroupIds = picked.map(({ imGroupId }) => imGroupId)
    const isSent = await forwardMessageToGroup([message.imMessageId ?? ''], imGroupIds, '')
    LoadingUtil.dismiss()
    if (!isSent) return
    navigator.remove(sheet)
    showInfoToast(S.current.sent)
  }
  return (
    <BottomSheet>
      <ul className={styles.groups}>
        {agora.conversationList.map((group) => (
          <li key={group.imGroupId}>
            <button type="button" aria-pressed={picked.includes(group)} onClick={() => toggle(group)}>
              <GroupMemberAvatar avatarUrl={group.avatars[0] ?? ''} width={40} height={40} radius={8} />
              <span>{group.name}</span>
              <PictureIcon name={picked.includes(group) ? 'ic_select_yes' : 'ic_select_no'} size={22} />
            </button>
          </li>
        ))}
      </ul>
      <div className={styles.send}>
        <CustomButton
          type={picked.length ? 'primary' : 'disabled'}
          onPressed={picked.length ? () => void send() : undefined}
        >
          {S.current.send}
        </CustomButton>
      </div>
    </BottomSheet>
  )
})

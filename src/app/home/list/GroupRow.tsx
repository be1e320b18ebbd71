import { observer } from 'mobx-react-lite'
import { prepareConversation } from '../../../chat/prepareConversation'
import { showFailToast } from '../../../core/feedback/toastUtil'
import type { AgoraLogic } from '../../../im/AgoraLogic'
import { S } from '../../../l10n/S'
import type { GroupChat } from '../../../model/group/GroupChat'
import { GroupType } from '../../../model/group/GroupExtension'
import { JumpUtils } from '../../../routes/JumpUtils'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { useLongPress } from '../../../ui/widgets/useLongPress'
import { ChatItem } from './ChatItem'
import styles from './GroupRow.module.css'
import { openGroupMenu } from './menu/openGroupMenu'

interface Props {
  agora: AgoraLogic
  group: GroupChat
}

export const GroupRow = observer(function GroupRow({ agora, group }: Props) {
  const open = () => {
    // The list shows before the messaging client has answered.
    if (agora.appKey === '') showFailToast(S.current.serviceIsStillStarting)
    else void JumpUtils.jumpToGroupChat(group)
  }
  const hasMenu = agora.listLoaded && !group.isZorvi && group.type !== GroupType.persona
  return (
    <TapHigh
      className={`${styles.row} ${group.isPinned ? styles.pinned : ''}`}
      onTap={group.imGroupId ? open : undefined}
      onPointerDownCapture={(event) => prepareConversation(agora, group, event)}
      {...useLongPress(hasMenu ? (row) => openGroupMenu(agora, group, row) : undefined)}
    >
      <ChatItem group={group} />
    </TapHigh>
  )
})

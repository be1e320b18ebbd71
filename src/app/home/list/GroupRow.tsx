import { when } from 'mobx'
import { observer } from 'mobx-react-lite'
import { prerenderConversation } from '../../../chat/prerenderConversation'
import { LoadingUtil } from '../../../core/feedback/LoadingUtil'
import { showFailToast } from '../../../core/feedback/toastUtil'
import type { AgoraLogic } from '../../../im/AgoraLogic'
import { S } from '../../../l10n/S'
import type { GroupChat } from '../../../model/group/GroupChat'
import { GroupType } from '../../../model/group/GroupExtension'
import { JumpUtils } from '../../../routes/JumpUtils'
import { useLongPress } from '../../../ui/gestures/useLongPress'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { ChatItem } from './ChatItem'
import styles from './GroupRow.module.css'
import { openGroupMenu } from './menu/openGroupMenu'

/** For the messaging client to start, which takes a moment even on a busy phone. */
const clientStartTimeout = 10_000

interface Props {
  agora: AgoraLogic
  group: GroupChat
}

export const GroupRow = observer(function GroupRow({ agora, group }: Props) {
  /** The assistant's own chat stands in the list before it has been made. */
  const target = () => (group.imGroupId ? group : agora.zorviGroup)
  /** So do all before the messaging client has answered. */
  const isReady = () => agora.appKey !== '' && target() !== undefined
  const open = async () => {
    if (!isReady()) {
      const starting = when(() => isReady() || agora.hasStorageFailed, { timeout: clientStartTimeout })
      await LoadingUtil.showWhile(starting).catch(() => {})
    }
    if (isReady()) void JumpUtils.jumpToGroupChat(target()!)
    else showFailToast(S.current.serviceIsStillStarting)
  }
  const hasMenu = agora.listLoaded && !group.isZorviGroup && group.type !== GroupType.persona
  return (
    <TapHigh
      className={`${styles.row} ${group.isPinned ? styles.pinned : ''}`}
      onTap={() => void open()}
      onPointerDownCapture={(event) => prerenderConversation(agora, group, event)}
      {...useLongPress(hasMenu ? (row) => openGroupMenu(agora, group, row) : undefined)}
    >
      <ChatItem group={group} />
    </TapHigh>
  )
})

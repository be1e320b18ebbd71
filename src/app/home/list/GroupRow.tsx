import { when } from 'mobx'
import { observer } from 'mobx-react-lite'
import { prerenderChat } from '../../../chat/prerenderChat'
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

/** Start-up timeout for the messaging client, in ms. Even a busy phone needs much less. */
const clientStartTimeout = 10_000

interface Props {
  agora: AgoraLogic
  group: GroupChat
}

export const GroupRow = observer(function GroupRow({ agora, group }: Props) {
  /** The chat with the assistant is listed before the back end has created it. */
  const target = () => (group.imGroupId ? group : agora.zorviGroup)
  /** False until the messaging client has started, which can be later than the first tap on a chat. */
  const isReady = () => agora.appKey !== '' && target() !== undefined
  const open = async () => {
    if (!isReady()) {
      const clientStarted = when(() => isReady() || agora.hasStorageFailed, { timeout: clientStartTimeout })
      await LoadingUtil.showWhile(clientStarted).catch(() => {})
    }
    if (isReady()) void JumpUtils.jumpToGroupChat(target()!)
    else showFailToast(S.current.serviceIsStillStarting)
  }
  const hasMenu = agora.listLoaded && !group.isZorviGroup && group.type !== GroupType.persona
  return (
    <TapHigh
      className={`${styles.row} ${group.isPinned ? styles.pinned : ''}`}
      onTap={() => void open()}
      onPointerDownCapture={(event) => prerenderChat(agora, group, event)}
      {...useLongPress(hasMenu ? (row) => openGroupMenu(agora, group, row) : undefined)}
    >
      <ChatItem group={group} />
    </TapHigh>
  )
})

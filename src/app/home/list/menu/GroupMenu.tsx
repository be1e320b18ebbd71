import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef } from 'react'
import { navigator } from '../../../../core/navigator/Navigator'
import { page } from '../../../../core/navigator/page'
import type { AgoraLogic } from '../../../../im/AgoraLogic'
import { S } from '../../../../l10n/S'
import type { GroupChat } from '../../../../model/group/GroupChat'
import { DialogPage } from '../../../../ui/dialogs/DialogPage'
import { TapHigh } from '../../../../ui/widgets/TapHigh'
import { ChatItem } from '../ChatItem'
import styles from './GroupMenu.module.css'
import { leaveGame } from './leaveGame'

const deleteGroupDialog = page(
  '/DeleteGroupDialog',
  async () => (await import('./DeleteGroupDialog')).DeleteGroupDialog,
  { kind: 'dialog' },
)

interface Props {
  agora: AgoraLogic
  group: GroupChat
  /** The position of the group's row on the screen. */
  rowRect: DOMRect
}

/** Shows the group's row in front of the dimmed list, with the menu below or above it. */
export const GroupMenu = observer(function GroupMenu({ agora, group, rowRect }: Props) {
  const card = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const { style, offsetHeight, offsetParent } = card.current!
    style.top = `${menuTop(rowRect, offsetHeight, offsetParent!.clientHeight)}px`
  }, [rowRect])

  // The group may be deleted while the menu is open.
  if (!agora.conversationList.includes(group)) return null
  const { imGroupId, isPinned, isMuted, unreadCount } = group
  /** With `isOn`, the item is a checkbox. */
  const renderItem = (text: string, onSelect: () => unknown, isOn?: boolean) => (
    <TapHigh
      className={styles.entry}
      role={isOn === undefined ? 'menuitem' : 'menuitemcheckbox'}
      aria-checked={isOn}
      onTap={() => {
        navigator.pop()
        onSelect()
      }}
    >
      {text}
      {isOn && <CheckIcon />}
    </TapHigh>
  )
  return (
    <DialogPage>
      <div className={styles.row} style={{ top: rowRect.top, height: rowRect.height }}>
        <ChatItem group={group} />
      </div>
      <div ref={card} className={styles.card} role="menu">
        {unreadCount > 0
          ? renderItem(S.current.markAsRead, () => agora.setRead(imGroupId))
          : renderItem(S.current.markAsUnread, () => agora.setUnRead(imGroupId))}
        {renderItem(S.current.pinChat, () => agora.setPinConversation(imGroupId), isPinned)}
        {renderItem(
          S.current.muteNotifications,
          () => agora.setGroupMessageNotification(imGroupId, isMuted ? '0' : '1'),
          isMuted,
        )}
        {group.isGame && renderItem(S.current.leaveGame, () => void leaveGame(agora, group))}
        <div className={styles.danger}>
          {renderItem(S.current.delete, () => void deleteGroupDialog.open({ agora, group }))}
        </div>
      </div>
    </DialogPage>
  )
})

const menuGap = 8

/** Places the menu below the row, or above it if there is no room, and always within the screen. */
function menuTop({ top, bottom }: DOMRect, height: number, screenHeight: number): number {
  const fitsBelow = bottom + menuGap + height + menuGap <= screenHeight
  const preferredTop = fitsBelow ? bottom + menuGap : top - menuGap - height
  return Math.max(menuGap, Math.min(preferredTop, screenHeight - menuGap - height))
}

const CheckIcon = () => (
  <svg viewBox="0 0 16 16" aria-hidden>
    <path d="m3 8.5 3.3 3.300L13 5" />
  </svg>
)

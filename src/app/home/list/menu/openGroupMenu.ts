import { page } from '../../../../core/navigator/page'
import type { AgoraLogic } from '../../../../im/AgoraLogic'
import type { GroupChat } from '../../../../model/group/GroupChat'
import { GroupMenu } from './GroupMenu'

const groupMenu = page('/GroupMenu', () => GroupMenu, { kind: 'dialog' })

/** Opens the menu for a group next to its row in the list. */
export function openGroupMenu(agora: AgoraLogic, group: GroupChat, row: HTMLElement): void {
  // Scrolls a row at the edge of the screen into full view.
  row.scrollIntoView({ block: 'nearest' })
  void groupMenu.open({ agora, group, rowRect: row.getBoundingClientRect() })
}

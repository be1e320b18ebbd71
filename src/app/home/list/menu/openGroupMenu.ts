import { page } from '../../../../core/navigator/page'
import type { AgoraLogic } from '../../../../im/AgoraLogic'
import type { GroupChat } from '../../../../model/group/GroupChat'
import { GroupMenu } from './GroupMenu'

const groupMenu = page('/GroupMenu', () => GroupMenu, { kind: 'dialog' })

/** What can be done with a group, beside its row in the list. */
export function openGroupMenu(agora: AgoraLogic, group: GroupChat, row: HTMLElement): void {
  // One at the edge of the screen shows whole.
  row.scrollIntoView({ block: 'nearest' })
  void groupMenu.open({ agora, group, rowRect: row.getBoundingClientRect() })
}

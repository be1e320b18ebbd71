import { createElement } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import type { GroupChat } from '../../../model/group/GroupChat'
import type { AgoraLogic } from '../../AgoraLogic'
import { GroupMenu } from './GroupMenu'

/** What can be done with a group, beside its row in the list. */
export function openGroupMenu(agora: AgoraLogic, group: GroupChat, row: HTMLElement): void {
  // One at the edge of the screen shows whole.
  row.scrollIntoView({ block: 'nearest' })
  const place = row.getBoundingClientRect()
  void navigator.push({
    name: '/GroupMenu',
    kind: 'dialog',
    render: () => createElement(GroupMenu, { agora, group, place }),
  })
}

import { lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'

const ForwardSheet = lazy(() =>
  import('./sharing/ForwardSheet').then((module) => ({ default: module.ForwardSheet })),
)

export const ShareChatBottomSheet = {
  /** Lets the user pick the groups to which a message is forwarded. */
  show(message: GroupChatMessageModel): void {
    void navigator.push({
      name: '/ShareChatBottomSheet',
      kind: 'sheet',
      render: () => <ForwardSheet message={message} />,
    })
  },
}

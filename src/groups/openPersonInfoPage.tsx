import { lazy } from 'react'
import type { GroupChatMentionUserModel } from '../chat/model/GroupChatMentionUserModel'
import { navigator } from '../core/navigator/Navigator'

const PersonInfoPage = lazy(() =>
  import('./profile/PersonInfoPage').then((module) => ({ default: module.PersonInfoPage })),
)

/** The card of a member of a group. */
export function openPersonInfoPage(person: GroupChatMentionUserModel): void {
  void navigator.push({
    name: '/PersonInfoPage',
    kind: 'sheet',
    render: () => <PersonInfoPage person={person} />,
  })
}

/*
 * Shows a person in a sheet whose component is loaded on first render; the promise of `push` is
 * dropped, so callers don't learn when it closes.
 */
import { lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'
import type { GroupChatMentionUserModel } from '../model/message/GroupChatMentionUserModel'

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

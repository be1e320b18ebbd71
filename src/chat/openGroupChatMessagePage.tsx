/*
 * Puts the conversation's page on the navigator; its code is loaded when it is first rendered.
 */
import { lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'

/**
 * `lazy` expects a default export, so the named one is wrapped as such.
 */
const GroupChatMessagePage = lazy(() =>
  import('./screen/GroupChatMessagePage').then((module) => ({ default: module.GroupChatMessagePage })),
)

/** Resolves when the conversation is closed. */
export function openGroupChatMessagePage(imGroupId: string, title: string, isZorvi: boolean): Promise<void> {
  return navigator.push({
    name: '/GroupChatMessagePage',
    kind: 'page',
    render: () => <GroupChatMessagePage groupId={imGroupId} parentGroupName={title} zorvi={isZorvi} />,
  })
}

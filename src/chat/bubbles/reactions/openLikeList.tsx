/*
 * Pushes a sheet with a message's reactions onto the navigator and does not wait for the outcome.
 */
import { lazy } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import type { ImGroupId } from '../../../model/group/ids'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'

/**
 * `lazy` expects a module with a `default` export, so the named one is wrapped. The import starts
 * when the sheet is first rendered, not when this module loads.
 */
const MessageLikeBottomDisplayWidget = lazy(() =>
  import('./MessageLikeBottomDisplayWidget').then((module) => ({
    default: module.MessageLikeBottomDisplayWidget,
  })),
)

/** Tells who has reacted to a message. */
export function openLikeList(message: GroupChatMessageModel, imGroupId: ImGroupId): void {
  void navigator.push({
    name: '/MessageLikeBottomDisplayWidget',
    kind: 'sheet',
    render: () => <MessageLikeBottomDisplayWidget message={message} imGroupId={imGroupId} />,
  })
}

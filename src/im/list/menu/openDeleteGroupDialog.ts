/*
 * Pushes the dialog for deleting a group onto the navigator; its code is loaded only when it is
 * first drawn.
 */
import { createElement, lazy } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import type { GroupChat } from '../../../model/group/GroupChat'
import type { AgoraLogic } from '../../AgoraLogic'

/**
 * `lazy` expects a module with a default export, so the named one is handed over as `default`.
 */
const DeleteGroupDialog = lazy(() =>
  import('./DeleteGroupDialog').then((module) => ({ default: module.DeleteGroupDialog })),
)

export function openDeleteGroupDialog(agora: AgoraLogic, group: GroupChat): void {
  void navigator.push({
    name: '/DeleteGroupDialog',
    kind: 'dialog',
    render: () => createElement(DeleteGroupDialog, { agora, group }),
  })
}

/*
 * Pushes the sign-out confirmation as a dialog and loads its code when it is first rendered.
 */
import { createElement, lazy } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import type { MineInfoLogic } from '../MineInfoLogic'

/**
 * The named export is mapped to `default`, the only export that `lazy` reads.
 */
const SignOutDialog = lazy(() =>
  import('./SignOutDialog').then((module) => ({ default: module.SignOutDialog })),
)

export function openSignOutDialog(logic: MineInfoLogic): void {
  void navigator.push({
    name: '/SignOutDialog',
    kind: 'dialog',
    render: () => createElement(SignOutDialog, { logic }),
  })
}

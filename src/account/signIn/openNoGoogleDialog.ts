import { createElement, lazy } from 'react'
import { navigator } from '../../core/navigator/Navigator'

const NoGoogleDialog = lazy(() =>
  import('./NoGoogleDialog').then((module) => ({ default: module.NoGoogleDialog })),
)

export function openNoGoogleDialog(): Promise<void> {
  return navigator.push({
    name: '/NoGoogleDialog',
    kind: 'dialog',
    render: () => createElement(NoGoogleDialog),
  })
}

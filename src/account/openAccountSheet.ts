import { createElement, lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { MineInfoLogic } from './MineInfoLogic'

const AccountSheet = lazy(() =>
  import('./settings/AccountSheet').then((module) => ({ default: module.AccountSheet })),
)

/** Who is signed in, the language of the interface, and the way out. */
export function openAccountSheet(): Promise<void> {
  const logic = locator.find(MineInfoLogic)
  return navigator.push({
    name: '/AccountSheet',
    kind: 'sheet',
    render: () => createElement(AccountSheet, { logic }),
  })
}

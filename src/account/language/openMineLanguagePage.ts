import { createElement, lazy } from 'react'
import { navigator } from '../../core/navigator/Navigator'

export const pageName = '/MineLanguagePage'

const MineLanguagePage = lazy(() =>
  import('./MineLanguagePage').then((module) => ({ default: module.MineLanguagePage })),
)

/** Resolves to the name of the language that was chosen, if one was. */
export function openMineLanguagePage(): Promise<string | undefined> {
  return navigator.push({ name: pageName, kind: 'page', render: () => createElement(MineLanguagePage) })
}

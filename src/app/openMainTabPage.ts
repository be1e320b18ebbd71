import { createElement, lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'

const load = () => import('./home/MainTabPage').then((module) => ({ default: module.MainTabPage }))
const MainTabPage = lazy(load)

/** In place of all other pages. */
export function openMainTabPage(): void {
  // At the start of the app the first drawing waits for the language; the page's code need not.
  load().catch(() => {})
  navigator.replaceAll({
    name: '/MainTabPage',
    kind: 'page',
    isAnimated: false,
    render: () => createElement(MainTabPage),
  })
}

import { createElement, lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'

const loadCode = () => import('./home/MainTabPage')

/** For somebody who is probably signed in. */
export function preloadMainTabPage(): void {
  loadCode().catch(() => {})
}

/** The services start with the code: the page is drawn while they read the groups. */
const load = async () => {
  const { MainTabPage, startServices } = await loadCode()
  startServices()
  return { default: MainTabPage }
}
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

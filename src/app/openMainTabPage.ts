import { createElement, lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'

const load = async () => {
  const { startHomeServices } = await import('./session/startHomeServices')
  startHomeServices()
  return { default: () => createElement('h1', {}, 'Zorvi') }
}
const MainTabPage = lazy(load)

/** In place of all other pages. */
export function openMainTabPage(): void {
  navigator.replaceAll({
    name: '/MainTabPage',
    kind: 'page',
    isAnimated: false,
    render: () => createElement(MainTabPage),
  })
}

import { createElement, lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'

const load = async () => {
  const [{ startHomeServices }, { HomePage }] = await Promise.all([
    import('./session/startHomeServices'),
    import('./home/HomePage'),
  ])
  startHomeServices()
  return { default: HomePage }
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

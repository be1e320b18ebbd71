import { createElement, lazy, useState } from 'react'
import { navigator } from '../core/navigator/Navigator'

const load = async () => {
  const [{ startHomeServices }, { HomePage }] = await Promise.all([
    import('./session/startHomeServices'),
    import('./home/HomePage'),
  ])
  return {
    default: function MainTabPage() {
      // For each one who signs in: a sign-out takes the services away.
      useState(startHomeServices)
      return createElement(HomePage)
    },
  }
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

import { createElement } from 'react'
import { navigator } from '../core/navigator/Navigator'

/** In place of all other pages. */
export function openMainTabPage(): void {
  navigator.replaceAll({
    name: '/MainTabPage',
    kind: 'page',
    render: () => createElement('h1', {}, 'Zorvi'),
  })
}

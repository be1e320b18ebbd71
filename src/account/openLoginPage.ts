import { createElement } from 'react'
import { navigator } from '../core/navigator/Navigator'
import { S } from '../l10n/S'

/** In place of all other pages. */
export function openLoginPage(): void {
  navigator.replaceAll({
    name: '/LoginPage',
    kind: 'page',
    render: () => createElement('h1', {}, S.current.signIn),
  })
}

import { createElement, lazy } from 'react'
import { navigator, type Route } from '../core/navigator/Navigator'

const load = () => import('./signIn/LoginPage').then((module) => ({ default: module.LoginPage }))
const LoginPage = lazy(load)

export const loginPage: Route = {
  name: '/LoginPage',
  kind: 'page',
  isAnimated: false,
  render: () => createElement(LoginPage),
}

/** In place of all other pages. */
export function openLoginPage(): void {
  // At the start of the app the first drawing waits for the language; the page's code need not.
  load().catch(() => {})
  navigator.replaceAll(loginPage)
}

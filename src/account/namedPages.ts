import { createElement, lazy } from 'react'
import type { Route } from '../core/navigator/Navigator'

const AuthLoginPage = lazy(() =>
  import('./plainForms/AuthLoginPage').then((module) => ({ default: module.AuthLoginPage })),
)
const AuthRegisterPage = lazy(() =>
  import('./plainForms/AuthRegisterPage').then((module) => ({ default: module.AuthRegisterPage })),
)

/** The pages that have an address of their own; no other page leads to them. */
export const namedPages = {
  '/auth-login': { name: '/auth-login', kind: 'page', render: () => createElement(AuthLoginPage) },
  '/auth-register': { name: '/auth-register', kind: 'page', render: () => createElement(AuthRegisterPage) },
} satisfies Record<string, Route>

/*
 * Pushes the registration page without an animation and loads its code when it is first rendered.
 */
import { createElement, lazy } from 'react'
import { navigator } from '../../core/navigator/Navigator'

/**
 * `lazy` expects a module with a default export, so the named export is mapped to one.
 */
const RegisterWidget = lazy(() =>
  import('./RegisterWidget').then((module) => ({ default: module.RegisterWidget })),
)

export function openRegisterPage(): void {
  void navigator.push({
    name: '/RegisterWidget',
    kind: 'page',
    isAnimated: false,
    // No props are passed, so the email field starts empty.
    render: () => createElement(RegisterWidget),
  })
}

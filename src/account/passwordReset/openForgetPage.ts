import { createElement, lazy } from 'react'
import { navigator } from '../../core/navigator/Navigator'

const ForgetPage = lazy(() => import('./ForgetPage').then((module) => ({ default: module.ForgetPage })))

export function openForgetPage(): void {
  void navigator.push({
    name: '/ForgetPage',
    kind: 'page',
    isAnimated: false,
    render: () => createElement(ForgetPage),
  })
}

import { lazy } from 'react'
import { navigator } from '../../core/navigator/Navigator'

const KitPage = lazy(() => import('./KitPage').then((m) => ({ default: m.KitPage })))

/** Everything that screens are put together from, live: the address /kit of a development build. */
export function openKitPage(): void {
  navigator.replaceAll({ name: '/KitPage', kind: 'page', isAnimated: false, render: () => <KitPage /> })
}

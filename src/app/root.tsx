import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { namedPages } from '../account/namedPages'
import { navigator } from '../core/navigator/Navigator'
import { FeedbackHost } from '../ui/feedback/FeedbackHost'
import { showPresses } from '../ui/look/showPresses'
import { NavigatorView } from './navigator/NavigatorView'

export function showRoot() {
  showPresses()
  if (import.meta.env.DEV && location.pathname === '/kit') {
    void import('./kit/openKitPage').then(({ openKitPage }) => openKitPage())
  }
  const named = Object.values(namedPages).find(({ name }) => name === location.pathname)
  if (named) void navigator.push(named)
  createRoot(document.getElementById('root')!, { onCaughtError: (error) => reportError(error) }).render(
    <StrictMode>
      <NavigatorView />
      <FeedbackHost />
    </StrictMode>,
  )
}

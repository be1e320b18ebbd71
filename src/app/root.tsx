import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { namedPages } from '../account/namedPages'
import { FirebaseCrashlyticsTools } from '../core/FirebaseCrashlyticsTools'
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
  createRoot(document.getElementById('root')!, { onCaughtError }).render(
    <StrictMode>
      <NavigatorView />
      <FeedbackHost />
    </StrictMode>,
  )
}

/** Recorded by its own name first, so that the global hook passes over it; the browser's console shows it, too. */
function onCaughtError(error: unknown): void {
  FirebaseCrashlyticsTools.recordError(error, 'React')
  reportError(error)
}

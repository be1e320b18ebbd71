import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { FeedbackHost } from '../ui/feedback/FeedbackHost'
import { showPresses } from '../ui/look/showPresses'
import { NavigatorView } from './navigator/NavigatorView'

export function showRoot() {
  showPresses()
  if (import.meta.env.DEV && location.pathname === '/kit') {
    void import('./kit/openKitPage').then(({ openKitPage }) => openKitPage())
  }
  createRoot(document.getElementById('root')!, { onCaughtError: (error) => reportError(error) }).render(
    <StrictMode>
      <NavigatorView />
      <FeedbackHost />
    </StrictMode>,
  )
}

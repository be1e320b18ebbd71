import { createRoot } from 'react-dom/client'
import { mockSignInPage, mockSignUpPage } from '../account/pages'
import { FirebaseCrashlyticsTools } from '../core/FirebaseCrashlyticsTools'
import { page } from '../core/navigator/page'
import { GlobalOverlays } from '../ui/feedback/GlobalOverlays'
import { retryImagesOnReconnect } from '../ui/look/retryImagesOnReconnect'
import { trackPressedElements } from '../ui/look/trackPressedElements'
import { resizePageForKeyboard } from '../ui/screen/resizePageForKeyboard'
import { ignoreDoubleTapsAcrossPages } from './navigator/ignoreDoubleTapsAcrossPages'
import { NavigatorView } from './navigator/NavigatorView'

export function renderApp() {
  resizePageForKeyboard()
  trackPressedElements()
  retryImagesOnReconnect()
  ignoreDoubleTapsAcrossPages()
  if (import.meta.env.VITE_DEBUG === 'true' && location.pathname === '/kit') {
    page('/KitPage', async () => (await import('./kit/KitPage')).KitPage, {
      isAnimated: false,
    }).openReplacingAll()
  }
  const mockForm = [mockSignInPage, mockSignUpPage].find(({ name }) => name === location.pathname)
  void mockForm?.open()
  createRoot(document.getElementById('root')!, { onCaughtError }).render(
    <>
      <NavigatorView />
      <GlobalOverlays />
    </>,
  )
  // Builds without VITE_DEBUG don't contain the debug button and its pages.
  if (import.meta.env.VITE_DEBUG === 'true') {
    requestIdleCallback(async () => (await import('./developer/showDebugButton')).showDebugButton())
  }
}

/**
 * Records an error that a React error boundary has caught. The global handler skips errors that are already recorded,
 * so `reportError` only logs it to the console.
 */
function onCaughtError(error: unknown): void {
  FirebaseCrashlyticsTools.recordError(error, 'React')
  reportError(error)
}

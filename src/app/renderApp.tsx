import { createRoot } from 'react-dom/client'
import { authLoginPage, authRegisterPage } from '../account/pages'
import { FirebaseCrashlyticsTools } from '../core/FirebaseCrashlyticsTools'
import { page } from '../core/navigator/page'
import { GlobalOverlays } from '../ui/feedback/GlobalOverlays'
import { retryFailedImages } from '../ui/look/retryFailedImages'
import { trackPressedElements } from '../ui/look/trackPressedElements'
import { resizePageForKeyboard } from '../ui/screen/resizePageForKeyboard'
import { blockDoubleTaps } from './navigator/blockDoubleTaps'
import { NavigatorView } from './navigator/NavigatorView'

export function renderApp() {
  resizePageForKeyboard()
  trackPressedElements()
  retryFailedImages()
  blockDoubleTaps()
  if (import.meta.env.VITE_DEBUG === 'true' && location.pathname === '/kit') {
    page('/KitPage', async () => (await import('./kit/KitPage')).KitPage, {
      isAnimated: false,
    }).openReplacingAll()
  }
  void [authLoginPage, authRegisterPage].find(({ name }) => name === location.pathname)?.open()
  createRoot(document.getElementById('root')!, { onCaughtError }).render(
    <>
      <NavigatorView />
      <GlobalOverlays />
    </>,
  )
  // Other builds don't even contain it, nor the pages behind it.
  if (import.meta.env.VITE_DEBUG === 'true') {
    requestIdleCallback(async () => (await import('./developer/showDebugButton')).showDebugButton())
  }
}

/** Recorded by its own name first, so that the global hook passes over it; the browser's console shows it, too. */
function onCaughtError(error: unknown): void {
  FirebaseCrashlyticsTools.recordError(error, 'React')
  reportError(error)
}

import { createRoot } from 'react-dom/client'
import { authLoginPage, authRegisterPage } from '../account/pages'
import { FirebaseCrashlyticsTools } from '../core/FirebaseCrashlyticsTools'
import { page } from '../core/navigator/page'
import { FeedbackHost } from '../ui/feedback/FeedbackHost'
import { mendPictures } from '../ui/look/mendPictures'
import { showPresses } from '../ui/look/showPresses'
import { endAboveKeyboard } from '../ui/screen/endAboveKeyboard'
import { holdDoubleTaps } from './navigator/holdDoubleTaps'
import { NavigatorView } from './navigator/NavigatorView'

export function showRoot() {
  endAboveKeyboard()
  showPresses()
  mendPictures()
  holdDoubleTaps()
  if (import.meta.env.VITE_DEBUG === 'true' && location.pathname === '/kit') {
    page('/KitPage', async () => (await import('./kit/KitPage')).KitPage, { isAnimated: false }).openAlone()
  }
  void [authLoginPage, authRegisterPage].find(({ name }) => name === location.pathname)?.open()
  createRoot(document.getElementById('root')!, { onCaughtError }).render(
    <>
      <NavigatorView />
      <FeedbackHost />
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

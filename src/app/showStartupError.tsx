import { createRoot } from 'react-dom/client'
import { ReloadPrompt } from '../ui/widgets/ReloadPrompt'

/** In English, because the translations may be what failed to load. */
export function showStartupError(): void {
  createRoot(document.getElementById('root')!).render(
    <ReloadPrompt
      text="Zorvi could not start. Check your connection and try again."
      buttonText="Try again"
    />,
  )
}

/** On insecure pages, browsers turn off features that the app needs, such as `crypto.randomUUID` for signing in. */
export function showInsecurePageError(): void {
  createRoot(document.getElementById('root')!).render(
    <ReloadPrompt text="Zorvi needs a secure connection: please open it at an address that starts with https." />,
  )
}

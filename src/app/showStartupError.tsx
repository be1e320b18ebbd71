import { createRoot } from 'react-dom/client'
import { ReloadPrompt } from '../ui/widgets/ReloadPrompt'

/** In English: what failed may have been the languages. */
export function showStartupError(): void {
  createRoot(document.getElementById('root')!).render(
    <ReloadPrompt
      text="Zorvi could not start. Check your connection and try again."
      buttonText="Try again"
    />,
  )
}

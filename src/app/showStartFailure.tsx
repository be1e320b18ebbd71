import { createRoot } from 'react-dom/client'
import { StartAnew } from '../ui/widgets/StartAnew'

/** In English: what failed may have been the languages. */
export function showStartFailure(): void {
  createRoot(document.getElementById('root')!).render(
    <StartAnew text="Zorvi could not start. Check your connection and try again." buttonText="Try again" />,
  )
}

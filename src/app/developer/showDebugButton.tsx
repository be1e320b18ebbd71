import { createRoot } from 'react-dom/client'
import { DebugButton } from './DebugButton'

/** Renders the button in a React root of its own, so that it can't affect the app. */
export function showDebugButton(): void {
  const container = document.createElement('div')
  document.getElementById('root')!.after(container)
  createRoot(container).render(<DebugButton />)
}

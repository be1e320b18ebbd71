import { createRoot } from 'react-dom/client'
import { DebugButton } from './DebugButton'

/** Apart from the app, which is to be the same without it. */
export function showDebugButton(): void {
  const place = document.createElement('div')
  document.getElementById('root')!.after(place)
  createRoot(place).render(<DebugButton />)
}

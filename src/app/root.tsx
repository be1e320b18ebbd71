import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { NavigatorView } from './navigator/NavigatorView'

export function showRoot() {
  createRoot(document.getElementById('root')!).render(
    <StrictMode>
      <NavigatorView />
    </StrictMode>,
  )
}

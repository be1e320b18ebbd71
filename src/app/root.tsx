import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { FeedbackHost } from '../ui/feedback/FeedbackHost'
import { NavigatorView } from './navigator/NavigatorView'

export function showRoot() {
  createRoot(document.getElementById('root')!).render(
    <StrictMode>
      <NavigatorView />
      <FeedbackHost />
    </StrictMode>,
  )
}

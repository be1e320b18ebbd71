import { useSyncExternalStore } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'

/**
 * False while another page covers the one that the component belongs to, or the app is in the background. Dialogs and
 * sheets don't hide a page, and a closing page is visible until its animation ends. Works only in an `observer`.
 */
export function useIsOwnPageVisible(): boolean {
  const ownRoute = useOwnRoute()
  const state = useSyncExternalStore(appLifecycle.observe, () => appLifecycle.state)
  const { entries, page } = navigator
  if (state !== 'resumed') return false
  const isCovered = entries.indexOf(page!) > entries.indexOf(ownRoute!)
  return !isCovered
}

import { useSyncExternalStore } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'

/**
 * For an `observer`: false while another page lies over its own, or the user has left the app. Dialogs and sheets leave
 * a page in sight, and one that is being closed stays so until it has gone.
 */
export function useIsPageVisible(): boolean {
  const own = useOwnRoute()
  const state = useSyncExternalStore(appLifecycle.observe, () => appLifecycle.state)
  const { entries, page } = navigator
  return state === 'resumed' && entries.indexOf(page!) <= entries.indexOf(own!)
}

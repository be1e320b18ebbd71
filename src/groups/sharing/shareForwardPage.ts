import { page } from '../../core/navigator/page'
import type { ShareController } from './ShareController'

/** All groups, to send a message to one after the other. */
export const shareForwardPage = page<{ controller: ShareController }>(
  '/ShareForwardPage',
  async () => (await import('./ShareForwardPage')).ShareForwardPage,
)

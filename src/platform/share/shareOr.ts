import { browserShare } from './browserShare'
import type { Shared } from './Share'

/** Lets the user choose an app. Many a browser on a desktop has none to share with: `otherwise` is done there. */
export async function shareOr(shared: Shared, otherwise: () => unknown): Promise<void> {
  if (browserShare.canShare(shared)) await browserShare.withAnyApp(shared)
  else await otherwise()
}

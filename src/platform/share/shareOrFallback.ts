import { browserShare } from './browserShare'
import type { ShareContent } from './Share'

/** Lets the user choose an app. Many a browser on a desktop has none to share with: `otherwise` is done there. */
export async function shareOrFallback(shared: ShareContent, otherwise: () => unknown): Promise<void> {
  if (browserShare.canShare(shared)) await browserShare.openShareSheet(shared)
  else await otherwise()
}

import { browserShare } from './browserShare'
import type { ShareContent } from './Share'

/** Opens the share sheet. Many desktop browsers have none, and run `fallback` instead. */
export async function shareOrFallback(content: ShareContent, fallback: () => unknown): Promise<void> {
  if (browserShare.canShare(content)) await browserShare.openShareSheet(content)
  else await fallback()
}

import { page } from '../core/navigator/page'
import type { InsufficientCreditsProps } from './credits/InsufficientCreditsSheet'

const sheet = page<InsufficientCreditsProps, boolean>(
  '/InsufficientCreditsDialog',
  async () => (await import('./credits/InsufficientCreditsSheet')).InsufficientCreditsSheet,
  { kind: 'sheet' },
)

/** Tells the user that their credits don't suffice for what they asked, and how to get more. */
export const InsufficientCreditsDialog = {
  /**
   * `scene` is where it happened, for the statistics. Resolves when the sheet stands, or when it is clear that it can't.
   * There is never more than one.
   */
  async show(scene: string, estimatedCredits?: string): Promise<void> {
    const { loadCreditsSheetData } = await import('./credits/loadCreditsSheetData')
    const gathered = await loadCreditsSheetData(scene, () => sheet.isOpen)
    const onPurchased = () => sheet.close(true)
    if (gathered) void sheet.open({ scene, estimatedCredits, ...gathered, onPurchased })
  },
}

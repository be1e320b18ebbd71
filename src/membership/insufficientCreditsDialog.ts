import { page } from '../core/navigator/page'
import type { InsufficientCreditsProps } from './credits/InsufficientCreditsSheet'

const sheet = page<InsufficientCreditsProps, boolean>(
  '/InsufficientCreditsDialog',
  async () => (await import('./credits/InsufficientCreditsSheet')).InsufficientCreditsSheet,
  { kind: 'sheet' },
)

/** Tells the user that they don't have enough credits for a task, and how to get more. */
export const InsufficientCreditsDialog = {
  /**
   * Does nothing if the sheet is already open. Resolves when it opens or fails to open. `scene` tells analytics where
   * the credits ran out.
   */
  async show(scene: string, estimatedCredits?: string): Promise<void> {
    const { prepareInsufficientCreditsSheet } = await import('./credits/prepareInsufficientCreditsSheet')
    const sheetData = await prepareInsufficientCreditsSheet(scene, () => sheet.isOpen)
    const onPurchased = () => sheet.close(true)
    if (sheetData) void sheet.open({ scene, estimatedCredits, ...sheetData, onPurchased })
  },
}

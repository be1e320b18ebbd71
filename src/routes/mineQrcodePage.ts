import { page } from '../core/navigator/page'

/** The user's own code, for others to scan. */
export const mineQrcodePage = page(
  '/MineQrcodePage',
  async () => (await import('../account/profile/MineQrcodePage')).MineQrcodePage,
)

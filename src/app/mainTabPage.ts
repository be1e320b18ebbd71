import { page } from '../core/navigator/page'

const loadCode = () => import('./home/MainTabPage')

/** For somebody who is probably signed in. */
export function preloadMainTabPage(): void {
  loadCode().catch(() => {})
}

/** What a signed-in person lives on; it takes the place of all other pages. */
export const mainTabPage = page(
  '/MainTabPage',
  async () => {
    const { MainTabPage, startServices } = await loadCode()
    // With the code: the page is drawn while they read the groups.
    startServices()
    return MainTabPage
  },
  { isAnimated: false },
)

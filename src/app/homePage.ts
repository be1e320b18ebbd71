import { page } from '../core/navigator/page'

const importHomePage = () => import('./home/MainTabPage')

/** Preloads the home page's code for a user who is probably signed in or about to be. */
export function preloadHomePage(): void {
  importHomePage().catch(() => {})
}

/** Loads the home page and starts its services right away, so that they read the groups while the page renders. */
export async function loadHomeAndStartServices() {
  const { MainTabPage, startSignedInServices } = await importHomePage()
  startSignedInServices()
  return MainTabPage
}

/** The home page of a signed-in user. Always the first page of the stack, so open it with `openReplacingAll`. */
export const homePage = page('/MainTabPage', loadHomeAndStartServices, { isAnimated: false })

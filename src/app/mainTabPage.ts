import { page } from '../core/navigator/page'

const importMainTabPage = () => import('./home/MainTabPage')

/** For somebody who is probably signed in. */
export function preloadMainTabPage(): void {
  importMainTabPage().catch(() => {})
}

/** Its services start with the code: the page is drawn while they read the groups. */
export async function startHome() {
  const { MainTabPage, startSignedInServices } = await importMainTabPage()
  startSignedInServices()
  return MainTabPage
}

/** What a signed-in person lives on; it takes the place of all other pages. */
export const mainTabPage = page('/MainTabPage', startHome, { isAnimated: false })

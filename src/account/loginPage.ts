import { page } from '../core/navigator/page'
import { svgUrl } from '../ui/pictures/svgUrl'
import { LoginPage } from './signIn/LoginPage'

/** Its code comes with the app's first: whoever opens the app for the first time waits for this page. */
export const loginPage = page('/LoginPage', () => LoginPage, { isAnimated: false })

const preloadedImages = ['bg_login', 'icon_h', 'icon_google', 'icon_email'] as const

/** In place of all other pages. */
export function openLoginPage(): void {
  // At the start of the app they arrive while the language does.
  for (const name of preloadedImages) new Image().src = svgUrl(name)
  loginPage.openReplacingAll()
}

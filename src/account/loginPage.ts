import { page } from '../core/navigator/page'
import { svgUrl } from '../ui/pictures/svgUrl'
import { LoginPage } from './signIn/LoginPage'

/** Part of the main bundle, because new users see this page first. */
export const loginPage = page('/LoginPage', () => LoginPage, { isAnimated: false })

const preloadedImages = ['bg_login', 'icon_h', 'icon_google', 'icon_email'] as const

export function replaceAllWithLoginPage(): void {
  // At startup, the images load while the app is still waiting for its texts.
  for (const name of preloadedImages) new Image().src = svgUrl(name)
  loginPage.openReplacingAll()
}

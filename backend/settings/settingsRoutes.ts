/*
 * Registers seven groups of routes on the same back end and has no logic of its own. A new group
 * in this folder also needs its call here, or this function leaves its routes out.
 */
import type { Backend } from '../Backend'
import { eventsRoutes } from './events'
import { faviconRoutes } from './favicons'
import { homePageRoutes } from './homePage'
import { personSettingsRoutes } from './personSettings'
import { securityParameterRoutes } from './securityParameter'
import { versionCheckRoutes } from './versionCheck'
import { webPagesRoutes } from './webPages'

/** What the app asks for around a sign-in, and what it reports. */
export function settingsRoutes(backend: Backend): void {
  securityParameterRoutes(backend)
  personSettingsRoutes(backend)
  homePageRoutes(backend)
  versionCheckRoutes(backend)
  faviconRoutes(backend)
  eventsRoutes(backend)
  webPagesRoutes(backend)
}

import { EnvironmentConfig } from '../core/environment/EnvironmentConfig'
import { Global } from '../core/environment/Global'
import { locator } from '../core/ServiceLocator'

/** Development builds can switch between back ends with different users and groups, so each has its own database. */
export function appDatabaseName(): string {
  const { environment = 'production' } = locator.maybeFind(EnvironmentConfig) ?? {}
  return Global.isDebug && environment !== 'production' ? `ZorviDB ${Global.globalBaseUrl}` : 'ZorviDB'
}

import { EnvironmentConfig } from '../core/environment/EnvironmentConfig'
import { Global } from '../core/environment/Global'
import { locator } from '../core/ServiceLocator'

/** Each back end that a development build may talk to has people, groups and drafts of its own. */
export function databaseName(): string {
  const { environment = 'production' } = locator.maybeFind(EnvironmentConfig) ?? {}
  return Global.isDebug && environment !== 'production' ? `ZorviDB ${Global.globalBaseUrl}` : 'ZorviDB'
}

/*
 * Loads the chosen back end and custom URL from storage when constructed, and writes every later
 * change to both the fields and storage. It also picks the reCAPTCHA key that goes with the chosen
 * back end.
 */
import type { StorageService } from '../StorageService'
import { AppPackage } from './AppPackage'
import { type Environment, environments } from './Environment'

const environmentKey = 'debug_environment'
const customUrlKey = 'debug_custom_url'

/** The back end that a development build talks to. Changes take effect at the next start. */
export class EnvironmentConfig {
  environment: Environment = 'production'
  customUrl: string | undefined

  constructor(private readonly storageService: StorageService) {
    const { storage } = storageService
    // A stored name that isn't in the list, or none at all, falls back to production.
    this.environment = environments.find((name) => name === storage.get(environmentKey)) ?? 'production'
    // Empty becomes undefined, so that the `??` in `Global.globalBaseUrl` falls back to the
    // production URL.
    this.customUrl = String(storage.get(customUrlKey) ?? '') || undefined
  }

  switchEnvironment(environment: Environment): void {
    this.environment = environment
    this.storageService.storage.set(environmentKey, environment)
  }

  /** Expects an absolute URL, which the developer page checks. */
  setCustomUrl(url: string): void {
    this.customUrl = url
    this.storageService.storage.set(customUrlKey, url)
    this.switchEnvironment('custom')
  }

  get recaptchaKey(): string {
    // The preview back end shares the production key; all others use the test key.
    return recaptchaKey(this.environment === 'production' || this.environment === 'preview')
  }
}

export function recaptchaKey(isProduction: boolean): string {
  if (AppPackage.isUSA) {
    return (isProduction ? import.meta.env.VITE_RECAPTCHA_USA : import.meta.env.VITE_RECAPTCHA_USA_TEST) ?? ''
  }
  return (isProduction ? import.meta.env.VITE_RECAPTCHA : import.meta.env.VITE_RECAPTCHA_TEST) ?? ''
}

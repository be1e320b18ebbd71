import { locator } from '../ServiceLocator'
import { EnvironmentConfig, recaptchaKey } from './EnvironmentConfig'

/** Back end URL and reCAPTCHA key from the build settings. Without a URL, uses the origin that served the app. */
export const Global = {
  /** Development builds have a developer page, where the back end can be switched. */
  get isDebug(): boolean {
    return String(import.meta.env.VITE_DEBUG).toLowerCase() === 'true'
  },

  get globalBaseUrl(): string {
    const config = Global.isDebug ? locator.maybeFind(EnvironmentConfig) : undefined
    const url = {
      production: import.meta.env.VITE_BACKEND,
      development: import.meta.env.VITE_BACKEND_DEVELOPMENT,
      gcp: import.meta.env.VITE_BACKEND_GCP,
      preview: import.meta.env.VITE_BACKEND_PREVIEW,
      custom: config?.customUrl ?? import.meta.env.VITE_BACKEND,
    }[config?.environment ?? 'production']
    return url && URL.canParse(url) ? new URL(url).origin : location.origin
  },

  get globalRecaptchaKey(): string {
    const config = Global.isDebug ? locator.maybeFind(EnvironmentConfig) : undefined
    return config?.recaptchaKey ?? recaptchaKey(true)
  },
}

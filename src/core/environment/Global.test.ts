/*
 * Checks which back-end URL and reCAPTCHA key result from the debug flag, the stored environment
 * and the stored custom URL. Each case stores its values, registers a new config and then reads
 * both getters.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'
import { locator } from '../ServiceLocator'
import { StorageService } from '../StorageService'
import { EnvironmentConfig } from './EnvironmentConfig'
import { Global } from './Global'

beforeEach(() => {
  vi.stubGlobal('location', { origin: 'https://served.test' })
  vi.stubEnv('VITE_BACKEND', 'https://production.test')
  vi.stubEnv('VITE_BACKEND_PREVIEW', 'https://preview.test')
  vi.stubEnv('VITE_RECAPTCHA', 'production key')
  vi.stubEnv('VITE_RECAPTCHA_TEST', 'test key')
})

// Without the debug flag, the stored "preview" is ignored. "gcp" has no URL stubbed, so the
// serving origin is used. "custom" without a URL takes the production URL but still the test key.
test.each([
  ['false', 'preview', '', 'https://production.test', 'production key'],
  ['TRUE', '', '', 'https://production.test', 'production key'],
  ['true', 'preview', '', 'https://preview.test', 'production key'],
  ['true', 'gcp', '', 'https://served.test', 'test key'],
  ['true', 'custom', '', 'https://production.test', 'test key'],
  ['true', 'custom', 'https://mine.test/', 'https://mine.test', 'test key'],
  ['true', 'no such', 'https://mine.test', 'https://production.test', 'production key'],
])(
  'VITE_DEBUG=%s, environment "%s" and custom URL "%s" → $3, $4',
  (debug, environment, customUrl, url, key) => {
    vi.stubEnv('VITE_DEBUG', debug)
    const storage = new StorageService(new KeyValueStore())
    // Both values must be stored before the config is constructed, because its constructor is what
    // reads them.
    storage.storage.set('debug_environment', environment)
    storage.storage.set('debug_custom_url', customUrl)
    locator.delete(EnvironmentConfig)
    locator.put(EnvironmentConfig, () => new EnvironmentConfig(storage))

    expect([Global.globalBaseUrl, Global.globalRecaptchaKey]).toEqual([url, key])
  },
)

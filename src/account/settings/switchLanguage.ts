import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { Language } from '../../l10n/languages'
import { S } from '../../l10n/S'

/** Rejects and changes nothing if the texts can't be loaded. */
export async function switchLanguage(language: Language): Promise<void> {
  await S.load(language)
  const store = locator.find(StorageService)
  store.setLanguage(language)
  // Registers for push notifications again, in the new language.
  store.onLoginStored?.()
  store.storage.remove('ZorviNewsData')
}

import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { Language } from '../../l10n/languages'
import { S } from '../../l10n/S'

/** Rejects and changes nothing if the texts can't be loaded. */
export async function switchLanguage(language: Language): Promise<void> {
  await S.load(language)
  const storage = locator.find(StorageService)
  storage.setLanguage(language)
  // Registers for push notifications again, in the new language.
  storage.onLoginStored?.()
  // Cached news would still be in the old language.
  storage.storage.remove('ZorviNewsData')
}

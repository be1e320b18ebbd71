import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { Language } from '../../l10n/languages'
import { S } from '../../l10n/S'

/** Brings along what depends on the language. Rejects, and leaves all as it was, when its texts can't be had. */
export async function switchLanguage(language: Language): Promise<void> {
  await S.load(language)
  const store = locator.find(StorageService)
  store.setLanguage(language)
  // The push messages speak it, too.
  store.onLoginStored?.()
  store.storage.remove('ZorviNewsData')
}

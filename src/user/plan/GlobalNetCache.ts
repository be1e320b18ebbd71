import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'

const readText = (key: string) => {
  const value = locator.find(StorageService).storage.get(key)
  return typeof value === 'string' ? value : ''
}
const saveText = (key: string, value: string) => locator.find(StorageService).storage.set(key, value)

/** What the back end says about plans and outlives a run of the app. Empty texts stand for what it never said. */
export const GlobalNetCache = {
  /** The address of the picture behind the membership page. */
  getSubscribeBackground: () => readText('kSubscribeBackground'),
  saveSubscribeBackground: (url: string) => saveText('kSubscribeBackground', url),
  /** The badges of the plans: a JSON list of `url` and `level`. */
  saveSubscribeTagImage: (json: string) => saveText('kSubscribeTagImage', json),
  /** Three letters: where the user's store account is at home. */
  getCountryCode: () => readText('kCountryCode'),
  saveCountryCode: (code: string) => saveText('kCountryCode', code),
}

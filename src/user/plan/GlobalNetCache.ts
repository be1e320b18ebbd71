import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'

const readText = (key: string) => {
  const value = locator.find(StorageService).storage.get(key)
  return typeof value === 'string' ? value : ''
}
const saveText = (key: string, value: string) => locator.find(StorageService).storage.set(key, value)

/** Data about plans from the back end, kept between app starts. Empty if unknown. */
export const GlobalNetCache = {
  /** URL of the membership page's background image. */
  getSubscribeBackground: () => readText('kSubscribeBackground'),
  saveSubscribeBackground: (url: string) => saveText('kSubscribeBackground', url),
  /** The badges of the plans: a JSON array of objects with `url` and `level`. */
  saveSubscribeTagImage: (json: string) => saveText('kSubscribeTagImage', json),
  /** Country of the user's store account, as a three-letter code. */
  getCountryCode: () => readText('kCountryCode'),
  saveCountryCode: (code: string) => saveText('kCountryCode', code),
}

import { getWebStorage } from '../../../platform/storage/getWebStorage'

/** The token in `localStorage`, for Zorvi's web pages. Unencrypted, so remove it when the page closes. */
export const webPageToken = {
  store: (token: string) => getWebStorage('localStorage')?.setItem('token', token),
  remove: () => getWebStorage('localStorage')?.removeItem('token'),
}

import { getWebStorage } from '../../../platform/storage/getWebStorage'

/** The product's pages look for the user's token in their storage, which is the app's. It lies there in the clear. */
export const webPageToken = {
  store: (token: string) => getWebStorage('localStorage')?.setItem('token', token),
  remove: () => getWebStorage('localStorage')?.removeItem('token'),
}

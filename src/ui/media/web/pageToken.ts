import { siteStorage } from '../../../platform/storage/siteStorage'

/** The product's pages look for the user's token in their storage, which is the app's. It lies there in the clear. */
export const pageToken = {
  lend: (token: string) => siteStorage('localStorage')?.setItem('token', token),
  takeBack: () => siteStorage('localStorage')?.removeItem('token'),
}

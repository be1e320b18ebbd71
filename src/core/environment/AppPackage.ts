import { packageInfo } from '../../platform/package/packageInfo'

export const AppPackage = {
  /** The app has two editions with different application ids. */
  get isUSA(): boolean {
    const usa: string = import.meta.env.VITE_APPLICATION_ID_USA ?? ''
    return usa !== '' && packageInfo.applicationId === usa
  },
}

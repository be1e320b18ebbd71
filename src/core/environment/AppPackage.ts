import { packageInfo } from '../../platform/package/packageInfo'

export const AppPackage = {
  /** The app comes in two editions, told apart by their application id. */
  get isUSA(): boolean {
    const usa: string = import.meta.env.VITE_APPLICATION_ID_USA ?? ''
    return usa !== '' && packageInfo.applicationId === usa
  },
}

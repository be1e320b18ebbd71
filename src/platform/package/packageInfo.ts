import { version } from '../../../package.json'

/** Name and version of this build. */
export const packageInfo = {
  appName: 'Zorvi',
  applicationId: import.meta.env.VITE_APPLICATION_ID ?? '',
  version,
  buildNumber: import.meta.env.VITE_BUILD_NUMBER ?? '',
}

import { version } from '../../../package.json'

/** What this build calls itself. */
export const packageInfo = {
  appName: 'Zorvi',
  applicationId: import.meta.env.VITE_APPLICATION_ID ?? '',
  version,
  buildNumber: import.meta.env.VITE_BUILD_NUMBER ?? '',
}

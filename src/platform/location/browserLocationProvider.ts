/*
 * Answers location queries through the browser's Permissions and Geolocation APIs, turning the
 * callback-style position request into a promise.
 */
import type { LocationProvider } from './LocationProvider'

export const browserLocationProvider: LocationProvider = {
  permission: async () => (await navigator.permissions.query({ name: 'geolocation' })).state,

  /** Web pages can't check whether location services are turned on. If not, `position` rejects. */
  isEnabled: async () => 'geolocation' in navigator,

  openSettings: async () => false,

  position: ({ timeout }) =>
    new Promise((resolve, reject) => {
      // Only a timeout gets a name that callers can tell apart. Other failures, such as a refused
      // permission, reject with a plain `Error`, using the fallback text if the browser's message
      // is empty.
      navigator.geolocation.getCurrentPosition(
        ({ coords }) => resolve({ latitude: coords.latitude, longitude: coords.longitude }),
        (error) =>
          reject(
            error.code === error.TIMEOUT
              ? new DOMException(error.message, 'TimeoutError')
              : new Error(error.message || 'The location service gave no position'),
          ),
        { enableHighAccuracy: true, timeout },
      )
    }),
}

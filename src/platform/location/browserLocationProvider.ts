import type { LocationProvider } from './LocationProvider'

export const browserLocationProvider: LocationProvider = {
  async permission() {
    const { state } = await navigator.permissions.query({ name: 'geolocation' })
    // Browsers only prompt again in the state "prompt". After "denied", the user has to change the browser's settings.
    return state === 'granted' ? 'granted' : state === 'denied' ? 'deniedForever' : 'denied'
  },

  /** Web pages can't check whether location services are turned on. If not, `position` rejects. */
  isEnabled: async () => 'geolocation' in navigator,

  openSettings: async () => false,

  position: ({ timeout }) =>
    new Promise((resolve, reject) => {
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

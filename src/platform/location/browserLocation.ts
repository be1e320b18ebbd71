import type { Location } from './Location'

export const browserLocation: Location = {
  async permission() {
    const { state } = await navigator.permissions.query({ name: 'geolocation' })
    // The browser asks again only after "prompt"; after a "denied" the user has to go to its settings.
    return state === 'granted' ? 'granted' : state === 'denied' ? 'deniedForever' : 'denied'
  },

  /** A page can't ask whether the phone's location is on; the request for a position will tell. */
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

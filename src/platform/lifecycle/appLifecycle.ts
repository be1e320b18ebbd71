export type LifecycleState = 'resumed' | 'paused'

export interface AppLifecycle {
  readonly state: LifecycleState
  /** "paused" means hidden, when the phone may kill the app at any time. Returns an unsubscribe function. */
  observe(listener: (state: LifecycleState) => void): () => void
  /** Calls back immediately if the app is visible, or else as soon as it is. */
  whenVisible(callback: () => void): void
}

export const appLifecycle: AppLifecycle = {
  get state() {
    return globalThis.document?.visibilityState === 'hidden' ? 'paused' : 'resumed'
  },

  observe(listener) {
    const handleVisibilityChange = () => listener(appLifecycle.state)
    document.addEventListener('visibilitychange', handleVisibilityChange)
    return () => document.removeEventListener('visibilitychange', handleVisibilityChange)
  },

  whenVisible(callback) {
    if (appLifecycle.state === 'resumed') return callback()
    const unsubscribe = appLifecycle.observe((state) => {
      if (state === 'paused') return
      unsubscribe()
      callback()
    })
  },
}

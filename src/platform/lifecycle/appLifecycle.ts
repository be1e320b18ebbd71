export type LifecycleState = 'resumed' | 'paused'

export interface AppLifecycle {
  readonly state: LifecycleState
  /** Paused: the user looks at something else, and the phone may stop the app at any moment. */
  observe(listener: (state: LifecycleState) => void): () => void
}

export const appLifecycle: AppLifecycle = {
  get state() {
    return document.visibilityState === 'visible' ? 'resumed' : 'paused'
  },

  observe(listener) {
    const report = () => listener(appLifecycle.state)
    document.addEventListener('visibilitychange', report)
    return () => document.removeEventListener('visibilitychange', report)
  },
}

export type LifecycleState = 'resumed' | 'paused'

export interface AppLifecycle {
  readonly state: LifecycleState
  /** Paused: the user looks at something else, and the phone may stop the app at any moment. */
  observe(listener: (state: LifecycleState) => void): () => void
  /** Runs it at once while the user looks at the app, or else as soon as they do. */
  whenVisible(act: () => void): void
}

export const appLifecycle: AppLifecycle = {
  get state() {
    return globalThis.document?.visibilityState === 'hidden' ? 'paused' : 'resumed'
  },

  observe(listener) {
    const report = () => listener(appLifecycle.state)
    document.addEventListener('visibilitychange', report)
    return () => document.removeEventListener('visibilitychange', report)
  },

  whenVisible(act) {
    if (appLifecycle.state === 'resumed') return act()
    const stop = appLifecycle.observe((state) => {
      if (state === 'paused') return
      stop()
      act()
    })
  },
}

// Polyfills for features that some supported browsers lack. Loaded before the app, so that no other code has to care.

// Safari
globalThis.requestIdleCallback ??= (callback) =>
  Number(setTimeout(() => callback({ didTimeout: false, timeRemaining: () => 50 })))
globalThis.cancelIdleCallback ??= clearTimeout

// Chrome before 120
URL.canParse ??= (url, base) => {
  try {
    return Boolean(new URL(url, base))
  } catch {
    return false
  }
}

// Safari before 17.4
AbortSignal.any ??= (signals) => {
  const controller = new AbortController()
  for (const signal of signals) {
    const abort = () => controller.abort(signal.reason)
    if (signal.aborted) abort()
    else signal.addEventListener('abort', abort, { signal: controller.signal })
  }
  return controller.signal
}

// Safari before 27, Chrome before 124
ReadableStream.prototype[Symbol.asyncIterator] ??= async function* iterate(this: ReadableStream) {
  const reader = this.getReader()
  try {
    for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) yield chunk.value
    return undefined
  } finally {
    // Stops the stream if the loop is left early. No-op after the end of the stream.
    reader.cancel().catch(() => {})
  }
}

// Safari before 26.2. Fires `scrollend` once there was no `scroll` event for a moment, and no finger is on the screen.
if (globalThis.document && !('onscrollend' in window)) {
  const scrollEndDelay = 150
  let isTouched = false
  const updateIsTouched = ({ touches }: TouchEvent) => {
    isTouched = touches.length > 0
  }
  // The touched element may have been removed by the time the finger is lifted. Only the element itself gets `touchend`
  // then, so listen there.
  const handleTouchStart = ({ target }: TouchEvent) => {
    isTouched = true
    for (const type of ['touchend', 'touchcancel'] as const)
      (target as HTMLElement).addEventListener(type, updateIsTouched)
  }
  addEventListener('touchstart', handleTouchStart, { capture: true, passive: true })

  const timers = new WeakMap<EventTarget, ReturnType<typeof setTimeout>>()
  const restartTimer = (scroller: EventTarget) => {
    clearTimeout(timers.get(scroller))
    const fireUnlessTouched = () =>
      isTouched ? restartTimer(scroller) : scroller.dispatchEvent(new Event('scrollend'))
    timers.set(scroller, setTimeout(fireUnlessTouched, scrollEndDelay))
  }
  addEventListener('scroll', ({ target }) => restartTimer(target!), { capture: true, passive: true })
}

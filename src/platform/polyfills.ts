// What one of the browsers that Zorvi holds for lacks. It comes before the app, so that no page needs to know of it.

// Safari
globalThis.requestIdleCallback ??= (act) =>
  Number(setTimeout(() => act({ didTimeout: false, timeRemaining: () => 50 })))
globalThis.cancelIdleCallback ??= clearTimeout

// Chrome before 120
URL.canParse ??= (address, base) => {
  try {
    return Boolean(new URL(address, base))
  } catch {
    return false
  }
}

// Safari before 17.4
AbortSignal.any ??= (signals) => {
  const any = new AbortController()
  for (const signal of signals) {
    const abort = () => any.abort(signal.reason)
    if (signal.aborted) abort()
    else signal.addEventListener('abort', abort, { signal: any.signal })
  }
  return any.signal
}

// Safari before 27, Chrome before 124
ReadableStream.prototype[Symbol.asyncIterator] ??= async function* iterate(this: ReadableStream) {
  const reader = this.getReader()
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) yield piece.value
    return undefined
  } finally {
    // Whoever ends early wants nothing more of it; after its end this does nothing.
    reader.cancel().catch(() => {})
  }
}

// Safari before 26.2
if (globalThis.document && !('onscrollend' in window)) {
  let isTouched = false
  const lift = ({ touches }: TouchEvent) => {
    isTouched = touches.length > 0
  }
  // What it lies on may be gone when the finger is lifted, and hears of it all the same.
  const touch = ({ target }: TouchEvent) => {
    isTouched = true
    for (const end of ['touchend', 'touchcancel'] as const)
      (target as HTMLElement).addEventListener(end, lift)
  }
  addEventListener('touchstart', touch, { capture: true, passive: true })

  const timers = new WeakMap<EventTarget, ReturnType<typeof setTimeout>>()
  const wait = (view: EventTarget) => {
    clearTimeout(timers.get(view))
    const end = () => (isTouched ? wait(view) : view.dispatchEvent(new Event('scrollend')))
    timers.set(view, setTimeout(end, 150))
  }
  addEventListener('scroll', ({ target }) => wait(target!), { capture: true, passive: true })
}

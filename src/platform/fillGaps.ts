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

/** In milliseconds. */
const debounceMs = 500

/** Does once, a moment after the last of them, what many ask for in a row. */
export function debounce<Args extends unknown[]>(work: (...args: Args) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const cancel = () => clearTimeout(timer)
  const ask = (...args: Args) => {
    cancel()
    timer = setTimeout(work, debounceMs, ...args)
  }
  return { ask, cancel }
}

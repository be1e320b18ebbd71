const debounceMs = 500

/** Runs `work` once, 500 ms after the last of several calls to `schedule`. */
export function createDebouncer<Args extends unknown[]>(work: (...args: Args) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const cancel = () => clearTimeout(timer)
  const schedule = (...args: Args) => {
    cancel()
    timer = setTimeout(work, debounceMs, ...args)
  }
  return { schedule, cancel }
}

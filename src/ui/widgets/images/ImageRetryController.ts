const limit = 5
const retries = new Map<string, number>()

/** How often each address has been tried again, by all views together. */
export const ImageRetryController = {
  /** The new count, or the limit when that is used up. */
  increaseRetry(url: string): number {
    const count = (retries.get(url) ?? 0) + 1
    if (count > limit) return limit
    retries.set(url, count)
    return count
  },

  reset(url: string): void {
    retries.delete(url)
  },
}

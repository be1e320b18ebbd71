const maxRetries = 5
const retriesByUrl = new Map<string, number>()

/** How often each address has been tried again, by all views together. */
export const ImageRetryController = {
  /** The new count, or the limit when that is used up. */
  increaseRetry(url: string): number {
    const count = (retriesByUrl.get(url) ?? 0) + 1
    if (count > maxRetries) return maxRetries
    retriesByUrl.set(url, count)
    return count
  },

  reset(url: string): void {
    retriesByUrl.delete(url)
  },
}

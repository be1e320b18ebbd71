export const maxImageRetries = 5
const retriesByUrl = new Map<string, number>()

/** Counts the retries per URL across all views. */
export const ImageRetryController = {
  /** Returns the new count, which stops at the limit. */
  increaseRetry(url: string): number {
    const count = (retriesByUrl.get(url) ?? 0) + 1
    if (count > maxImageRetries) return maxImageRetries
    retriesByUrl.set(url, count)
    return count
  },

  reset(url: string): void {
    retriesByUrl.delete(url)
  },
}

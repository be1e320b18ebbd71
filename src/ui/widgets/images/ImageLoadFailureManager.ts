const maxFailedUrls = 500
const keptFailedUrls = 250
let failedUrls = new Set<string>()

/** Remembers which image URLs have failed since the app was started, to try them last. */
export const ImageLoadFailureManager = {
  recordFailure(url: string): void {
    if (!url) return
    failedUrls.add(url)
    if (failedUrls.size > maxFailedUrls) failedUrls = new Set([...failedUrls].slice(-keptFailedUrls))
  },

  sortUrlsByPriority(urls: readonly string[]): string[] {
    return [...urls.filter((url) => !failedUrls.has(url)), ...urls.filter((url) => failedUrls.has(url))]
  },
}

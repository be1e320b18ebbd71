const maxFailedUrls = 500
const keptFailedUrls = 250
let failedUrls = new Set<string>()

/** Which addresses failed since the app was opened, so that nobody waits for them first. */
export const ImageLoadFailureManager = {
  recordFailure(url: string): void {
    if (!url) return
    failedUrls.add(url)
    if (failedUrls.size > maxFailedUrls) failedUrls = new Set([...failedUrls].slice(-keptFailedUrls))
  },

  /** Those known to fail come last. */
  sortUrlsByPriority(urls: readonly string[]): string[] {
    return [...urls.filter((url) => !failedUrls.has(url)), ...urls.filter((url) => failedUrls.has(url))]
  },
}

const most = 500
const kept = 250
let failed = new Set<string>()

/** Which addresses failed since the app was opened, so that nobody waits for them first. */
export const ImageLoadFailureManager = {
  recordFailure(url: string): void {
    if (!url) return
    failed.add(url)
    if (failed.size > most) failed = new Set([...failed].slice(-kept))
  },

  /** Those known to fail come last. */
  sortUrlsByPriority(urls: readonly string[]): string[] {
    return [...urls.filter((url) => !failed.has(url)), ...urls.filter((url) => failed.has(url))]
  },
}

export interface Clipboard {
  /** False when the browser refused, as it does without a tap before; in Safari nothing may be fetched in between. */
  write(text: string): Promise<boolean>
}

export const clipboard: Clipboard = {
  async write(text) {
    try {
      await navigator.clipboard.writeText(text)
      return true
    } catch {
      return false
    }
  },
}

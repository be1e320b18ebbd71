export interface Clipboard {
  /** Resolves to false if the browser refuses. Needs a tap, and in Safari no request may run between tap and call. */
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

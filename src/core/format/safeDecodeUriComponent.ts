/** Decodes part of a URL. Returns text that was never encoded, such as "100%.png", unchanged. */
export function safeDecodeUriComponent(part: string): string {
  try {
    return decodeURIComponent(part)
  } catch {
    return part
  }
}

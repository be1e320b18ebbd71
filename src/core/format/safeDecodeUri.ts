/** A part of an address in plain characters; as it is where it was never encoded, as "100%.png". */
export function safeDecodeUri(part: string): string {
  try {
    return decodeURIComponent(part)
  } catch {
    return part
  }
}

/**
 * Whether a captive portal has answered with its sign-in page instead of the requested resource. Error responses never
 * count as one, HTML or not. The response can still be read afterwards.
 */
export async function isCaptivePortalPage(response: Response): Promise<boolean> {
  if (!response.ok || !/^text\/html/i.test(response.headers.get('Content-Type') ?? '')) return false
  // Some back ends send everything as text/html, so check whether the body is empty or starts with `<`.
  const reader = response.clone().body?.getReader()
  const decoder = new TextDecoder()
  let start = ''
  while (reader && !start) {
    const chunk = await reader.read().catch(() => undefined)
    if (!chunk?.value) break
    start = decoder.decode(chunk.value, { stream: true }).trimStart()
  }
  // Don't await: canceling a cloned body only settles once the original has ended.
  reader?.cancel().catch(() => {})
  return /^(<|$)/.test(start)
}

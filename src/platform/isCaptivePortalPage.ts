/**
 * Whether a web page came in place of what was asked for: a network that wants a sign-in first answers everything with
 * its own. What is no success is a refusal, page or not. The reply can be read afterwards.
 */
export async function isCaptivePortalPage(reply: Response): Promise<boolean> {
  if (!reply.ok || !/^text\/html/i.test(reply.headers.get('Content-Type') ?? '')) return false
  // Some back ends call everything a page: only its beginning tells.
  const reader = reply.clone().body?.getReader()
  const decoder = new TextDecoder()
  let beginning = ''
  while (reader && !beginning) {
    const piece = await reader.read().catch(() => undefined)
    if (!piece?.value) break
    beginning = decoder.decode(piece.value, { stream: true }).trimStart()
  }
  // Nobody may wait for this: it ends with the reply.
  reader?.cancel().catch(() => {})
  return /^(<|$)/.test(beginning)
}

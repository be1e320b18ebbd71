/** Proves to the back end that a real app on a real device asks. */
export interface BotProtection {
  /** A token for the back end; "" when there is none to be had. */
  execute(action: string): Promise<string>
}

/**
 * Rejects when the service doesn't know the site key. The one that runs here has no service behind it: its tokens
 * are empty, and the back end decides what it makes of that.
 */
export async function fetchBotProtection(siteKey: string): Promise<BotProtection> {
  if (!siteKey) throw new Error('no site key in the settings')
  return { execute: async () => '' }
}

/** Proves to the back end that a request comes from the real app on a real device. */
export interface BotProtection {
  /** Resolves to a token for the back end, or to "" if there is none. */
  execute(action: string): Promise<string>
}

/**
 * Rejects without a site key. No bot protection service is connected yet: tokens are always empty, and the back end
 * decides whether to accept that.
 */
export async function createFakeBotProtection(siteKey: string): Promise<BotProtection> {
  if (!siteKey) throw new Error('no site key in the settings')
  return { execute: async () => '' }
}

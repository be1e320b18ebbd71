import type { Backend } from '../Backend'

/** The messaging service has names of its own for people; they end with the account's id. */
export const imUserId = (accountId: string) => `zorvi_user_${accountId}`
export const accountId = (imUserId: string) => imUserId.replace(/^zorvi_user_/, '')

/** Lets the signed-in person into the messaging service. */
export function credentialRoutes(backend: Backend): void {
  const { app, messaging } = backend
  app.post('/api/agora/generate_user_token', async (request) => {
    const userId = imUserId(backend.userOf(request).id)
    return { agora_user_id: userId, token: messaging.logins.issue(userId, request.headers.authorization!) }
  })
}

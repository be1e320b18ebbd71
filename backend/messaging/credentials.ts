import { getImToken } from '../../src/model/person/ownCalls'
import type { Backend } from '../Backend'
import { serve } from '../serve'

/** The messaging service has names of its own for people; they end with the account's id. */
export const imUserId = (accountId: string) => `zorvi_user_${accountId}`
export const accountId = (imUserId: string) => imUserId.replace(/^zorvi_user_/, '')

/** Lets the signed-in person into the messaging service. */
export function credentialRoutes(backend: Backend): void {
  serve(backend, getImToken, (_, { id }, { request }) => {
    const userId = imUserId(id)
    return {
      agora_user_id: userId,
      token: backend.messaging.logins.issue(userId, request.headers.authorization!),
    }
  })
}

/*
 * Answers the signed-in person's request for messaging access with a messaging user id derived
 * from the account id and a token issued for it.
 */
import { getImToken } from '../../src/model/person/ownCalls'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { imUserId } from './credentials'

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

import { getImToken } from '../../src/model/person/ownEndpoints'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { imUserId } from './imUserId'

/** Issues tokens that let the app log in to the messaging service. */
export function imTokenRoutes(backend: Backend): void {
  serve(backend, getImToken, (_, { id }, { request }) => {
    const userId = imUserId(id)
    return {
      agora_user_id: userId,
      token: backend.messaging.tokens.issueToken(userId, request.headers.authorization!),
    }
  })
}

import type { ApiReply } from '../ApiProvider'
import { mayBeDone } from './mayBeDone'

/**
 * False when nobody knows what has been done, and when the back end is too busy to do anything (429). It is to be asked
 * again then, and only then: a refusal is an answer.
 */
export const isAnswered = (reply: Pick<ApiReply, 'status'>): boolean =>
  !mayBeDone(reply) && reply.status !== 429

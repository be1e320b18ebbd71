import type { ApiResponse } from '../ApiProvider'
import { isOutcomeUnknown } from './isOutcomeUnknown'

/**
 * False when nobody knows what has been done, and when the back end is too busy to do anything (429). It is to be asked
 * again then, and only then: a refusal is an answer.
 */
export const isFinalResponse = (reply: Pick<ApiResponse, 'status'>): boolean =>
  !isOutcomeUnknown(reply) && reply.status !== 429

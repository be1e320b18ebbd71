import type { ApiResponse } from '../ApiProvider'
import { isOutcomeUnknown } from './isOutcomeUnknown'

const tooManyRequests = 429

/**
 * False if it's unknown whether the request was handled, or if the back end was too busy (429). Only retry then: all
 * other errors are final.
 */
export const isFinalResponse = (response: Pick<ApiResponse, 'status'>): boolean =>
  !isOutcomeUnknown(response) && response.status !== tooManyRequests

import type { ApiResponse } from '../ApiProvider'
import { isOutcomeUnknown } from './isOutcomeUnknown'

const tooManyRequests = 429

/** True if the back end was too busy, or if it's unknown whether it handled the request. All other errors are final. */
export const isRetryable = (response: Pick<ApiResponse, 'status'>): boolean =>
  isOutcomeUnknown(response) || response.status === tooManyRequests

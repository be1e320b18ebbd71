import type { ApiResponse } from '../ApiProvider'

/** No answer came, or that of a gateway that gave up: nobody knows what has become of the request. */
export const isOutcomeUnknown = ({ status = 500 }: Pick<ApiResponse, 'status'>): boolean => status >= 500

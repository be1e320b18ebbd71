import type { ApiResponse } from '../ApiProvider'

/** True if there was no response, or a server or gateway error: the request may or may not have been handled. */
export const isOutcomeUnknown = ({ status = 500 }: Pick<ApiResponse, 'status'>): boolean => status >= 500

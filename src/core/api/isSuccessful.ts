import type { ApiResponse } from '../ApiProvider'

/** Some refusals come with the status of a success, and only say `"success": false`. Most successes say nothing. */
export const isSuccessful = ({ status, body }: Pick<ApiResponse, 'status' | 'body'>, usual = 200): boolean =>
  status === usual && body?.success !== false

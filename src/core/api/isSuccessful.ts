import type { ApiResponse } from '../ApiProvider'

/** Some errors come with a success status and `"success": false`. Most successful responses have no `success` field. */
export const isSuccessful = (
  { status, body }: Pick<ApiResponse, 'status' | 'body'>,
  successStatus = 200,
): boolean => status === successStatus && body?.success !== false

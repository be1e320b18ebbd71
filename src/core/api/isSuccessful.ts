import type { ApiResponse } from '../ApiProvider'

/**
 * By default, only status 200 counts. Also checks the `success` field, because some errors come with a success status.
 * Most responses don't have the field.
 */
export const isSuccessful = (
  { status, body }: Pick<ApiResponse, 'status' | 'body'>,
  successStatus = 200,
): boolean => status === successStatus && body?.success !== false

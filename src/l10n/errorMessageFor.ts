import type { ApiResponse } from '../core/ApiProvider'
import { S } from './S'

/** The error message to show for a failed request: the back end's own text, if it sent one. */
export function errorMessageFor({ status, body }: ApiResponse): string {
  if (!status) return S.current.networkConnectionLost
  const text = status === 200 ? findFirstText(body, 'message', 'detail') : findFirstText(body, 'detail')
  return text ?? S.current.systemBusyPleaseTryAgain
}

/**
 * The first of these fields that contains a text. Skips lists of errors, which some services send, because they don't
 * help users.
 */
export function findFirstText(body: ApiResponse['body'], ...fields: string[]): string | undefined {
  return fields
    .map((field) => body?.[field])
    .find((value): value is string => typeof value === 'string' && value !== '')
}

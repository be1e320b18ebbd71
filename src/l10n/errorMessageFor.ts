import type { ApiResponse } from '../core/ApiProvider'
import { S } from './S'

/** What to tell the person whose request was refused: the back end's own words, if it has any. */
export function errorMessageFor({ status, body }: ApiResponse): string {
  if (!status) return S.current.networkConnectionLost
  const text = status === 200 ? firstTextField(body, 'message', 'detail') : firstTextField(body, 'detail')
  return text ?? S.current.systemBusyPleaseTryAgain
}

/** The first of these fields that holds a text. A list of faults, as some services send it, tells a person nothing. */
export function firstTextField(body: ApiResponse['body'], ...fields: string[]): string | undefined {
  return fields
    .map((field) => body?.[field])
    .find((value): value is string => typeof value === 'string' && value !== '')
}

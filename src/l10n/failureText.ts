import type { ApiReply } from '../core/ApiProvider'
import { S } from './S'

/** What to tell the person whose request was refused: the back end's own words, if it has any. */
export function failureText({ status, body }: ApiReply): string {
  if (!status) return S.current.networkConnectionLost
  const text = status === 200 ? wordsIn(body, 'message', 'detail') : wordsIn(body, 'detail')
  return text ?? S.current.systemBusyPleaseTryAgain
}

/** The first of these fields that holds a text. A list of faults, as some services send it, tells a person nothing. */
export function wordsIn(body: ApiReply['body'], ...fields: string[]): string | undefined {
  return fields
    .map((field) => body?.[field])
    .find((value): value is string => typeof value === 'string' && value !== '')
}

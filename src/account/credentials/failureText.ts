import type { ApiReply } from '../../core/ApiProvider'
import { S } from '../../l10n/S'

/** What to tell the person whose request was refused: the back end's own words, if it has any. */
export function failureText({ status, body }: ApiReply): string {
  if (!status) return S.current.networkConnectionLost
  const text = (status === 200 && body?.message) || body?.detail
  return String(text || S.current.systemBusyPleaseTryAgain)
}

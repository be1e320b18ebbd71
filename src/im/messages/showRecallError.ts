import type { ApiResponse } from '../../core/ApiProvider'
import { showFailToast } from '../../core/feedback/toastUtil'
import { errorMessageFor, firstTextField } from '../../l10n/errorMessageFor'

/** The message stays with everybody. The back end may say so itself, and then answers without a word. */
export function showRecallError(reply: ApiResponse): void {
  const words = firstTextField(reply.body, 'message') ?? (reply.status === 200 ? '' : errorMessageFor(reply))
  if (words) showFailToast(words)
}

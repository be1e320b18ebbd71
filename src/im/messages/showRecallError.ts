import type { ApiResponse } from '../../core/ApiProvider'
import { showFailToast } from '../../core/feedback/toastUtil'
import { errorMessageFor, findFirstText } from '../../l10n/errorMessageFor'

/** Shows why a message couldn't be recalled. Shows nothing if the response has status 200 but doesn't say why. */
export function showRecallError(response: ApiResponse): void {
  const errorMessage =
    findFirstText(response.body, 'message') ?? (response.status === 200 ? '' : errorMessageFor(response))
  if (errorMessage) showFailToast(errorMessage)
}

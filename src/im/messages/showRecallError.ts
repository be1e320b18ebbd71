import type { ApiResponse } from '../../core/ApiProvider'
import { showFailToast } from '../../core/feedback/toastUtil'
import { errorMessageFor, firstTextField } from '../../l10n/errorMessageFor'

/** Shows why a message couldn't be recalled, unless status 200 without a text says that the user already knows. */
export function showRecallError(response: ApiResponse): void {
  const errorMessage =
    firstTextField(response.body, 'message') ?? (response.status === 200 ? '' : errorMessageFor(response))
  if (errorMessage) showFailToast(errorMessage)
}

import type { ApiResponse } from '../core/ApiProvider'
import { isSuccessful } from '../core/api/isSuccessful'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { errorMessageFor } from '../l10n/errorMessageFor'

/** Shows a loading overlay during the request. If it fails, shows an error and resolves to false. */
export async function showLoadingAndErrors(request: Promise<ApiResponse>): Promise<boolean> {
  const response = await LoadingUtil.showWhile(request)
  const isSuccess = isSuccessful(response)
  if (!isSuccess) showFailToast(errorMessageFor(response))
  return isSuccess
}

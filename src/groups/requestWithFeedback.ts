import type { ApiResponse } from '../core/ApiProvider'
import { isSuccessful } from '../core/api/isSuccessful'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { errorMessageFor } from '../l10n/errorMessageFor'

/** The user sees that it takes a moment. False when the back end refuses; the user has been told why. */
export async function requestWithFeedback(asking: Promise<ApiResponse>): Promise<boolean> {
  const reply = await LoadingUtil.showWhile(asking)
  const isTaken = isSuccessful(reply)
  if (!isTaken) showFailToast(errorMessageFor(reply))
  return isTaken
}

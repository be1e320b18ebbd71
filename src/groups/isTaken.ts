import type { ApiReply } from '../core/ApiProvider'
import { isDone } from '../core/api/isDone'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { failureText } from '../l10n/failureText'

/** The user sees that it takes a moment. False when the back end refuses; the user has been told why. */
export async function isTaken(asking: Promise<ApiReply>): Promise<boolean> {
  const reply = await LoadingUtil.during(asking)
  const isTaken = isDone(reply)
  if (!isTaken) showFailToast(failureText(reply))
  return isTaken
}

import type { ApiReply } from '../../core/ApiProvider'
import { showFailToast } from '../../core/feedback/toastUtil'
import { failureText, wordsIn } from '../../l10n/failureText'

/** The message stays with everybody. The back end may say so itself, and then answers without a word. */
export function tellRefusedRecall(reply: ApiReply): void {
  const words = wordsIn(reply.body, 'message') ?? (reply.status === 200 ? '' : failureText(reply))
  if (words) showFailToast(words)
}

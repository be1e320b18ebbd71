import { observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { showFailToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { sendFeedback } from '../../model/answer/feedbackCalls'
import { getFileUrl } from '../../model/product/productCalls'

const storageKey = 'feedbackType_'

/** Says that an answer was no good; also knows where the files of a slide deck lie. */
export class FeedbackLogic {
  /** Off, the user is thanked and nothing is sent. */
  isSendingEnabled = true
  private readonly type = observable.box<string | undefined>(undefined)

  getFeedbackType(): string {
    return this.type.get() ?? String(locator.find(StorageService).storage.get(storageKey) ?? '')
  }

  async feedback(): Promise<void> {
    if (!this.isSendingEnabled) return showSuccessToast(S.current.done)
    const { data, status, statusText } = await ask(sendFeedback, {
      conversation_id: '',
      feedback_type: 'dislike',
    })
    if (!data) {
      showFailToast((status === 409 && statusText) || S.current.systemBusyPleaseTryAgain)
    } else if (data.success) {
      runInAction(() => this.type.set('dislike'))
      locator.find(StorageService).storage.set(storageKey, 'dislike')
    }
  }

  /** Nothing when the back end doesn't know, or answers in another form. */
  async getFileUrl(conversationId: string) {
    return (await ask(getFileUrl, { conversation_id: conversationId, mode: 3 })).data
  }
}

import { observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { showFailToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { dislikeAnswer } from '../../model/answer/feedbackEndpoints'
import { getFileUrl } from '../../model/product/productEndpoints'
import { SearchType } from '../../model/product/SearchType'

const storageKey = 'feedbackType_'

/** Sends a dislike for an answer, and fetches the file URLs of a slide deck. */
export class FeedbackLogic {
  /** If false, users still see a success message, but nothing is sent. */
  isSendingEnabled = true
  private readonly type = observable.box<string | undefined>(undefined)

  getFeedbackType(): string {
    return this.type.get() ?? String(locator.find(StorageService).storage.get(storageKey) ?? '')
  }

  async feedback(): Promise<void> {
    if (!this.isSendingEnabled) return showSuccessToast(S.current.done)
    const { data, status, statusText } = await ask(dislikeAnswer, {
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

  /** Undefined if the request fails or the response is invalid. */
  async getFileUrl(conversationId: string) {
    return (await ask(getFileUrl, { conversation_id: conversationId, mode: SearchType.aiSlides })).data
  }
}

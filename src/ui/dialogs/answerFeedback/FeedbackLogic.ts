import { observable, runInAction } from 'mobx'
import { ApiProvider } from '../../../core/ApiProvider'
import { ask } from '../../../core/api/ask'
import { showFailToast, showSuccessToast } from '../../../core/feedback/toastUtil'
import { locator } from '../../../core/ServiceLocator'
import { StorageService } from '../../../core/StorageService'
import { S } from '../../../l10n/S'
import { getFileUrl } from '../../../model/product/productCalls'

const storedKey = 'feedbackType_'

/** Says that an answer was no good; also knows where the files of a slide deck lie. */
export class FeedbackLogic {
  /** Off, the user is thanked and nothing is sent. */
  isSending = true
  private readonly type = observable.box<string | undefined>(undefined)

  getFeedbackType(): string {
    return this.type.get() ?? String(locator.find(StorageService).storage.get(storedKey) ?? '')
  }

  async feedback(): Promise<void> {
    if (!this.isSending) return showSuccessToast(S.current.done)
    const body = { conversation_id: '', feedback_type: 'dislike' }
    const reply = await locator.find(ApiProvider).post('/api/feedback/', body)
    if (reply.status === 409) {
      showFailToast(reply.statusText || S.current.systemBusyPleaseTryAgain)
    } else if (reply.status !== 200) {
      showFailToast(S.current.systemBusyPleaseTryAgain)
    } else if (reply.body?.success === true) {
      runInAction(() => this.type.set('dislike'))
      locator.find(StorageService).storage.set(storedKey, 'dislike')
    }
  }

  /** Nothing when the back end doesn't know, or answers in another form. */
  async getFileUrl(conversationId: string) {
    return (await ask(getFileUrl, { conversation_id: conversationId, mode: 3 })).answer
  }
}

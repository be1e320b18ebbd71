import { observable, runInAction } from 'mobx'
import { ApiProvider } from '../../../core/ApiProvider'
import { showFailToast, showSuccessToast } from '../../../core/feedback/toastUtil'
import { JsonFields } from '../../../core/json/JsonFields'
import { locator } from '../../../core/ServiceLocator'
import { StorageService } from '../../../core/StorageService'
import { S } from '../../../l10n/S'

export interface GetFileUrlRes {
  fileUrl?: string | undefined
  cover?: string | undefined
  images: DeckImage[]
}

interface DeckImage {
  title?: string | undefined
  url?: string | undefined
  width?: number | undefined
  height?: number | undefined
}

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
  async getFileUrl(conversationId: string): Promise<GetFileUrlRes | undefined> {
    const body = { conversation_id: conversationId, mode: 3 }
    const reply = await locator.find(ApiProvider).post('/api/group_chat/get_file_url', body)
    if (reply.status !== 200) return undefined
    try {
      const fields = new JsonFields(reply.body)
      return {
        fileUrl: fields.text('file_url'),
        cover: fields.text('cover'),
        images: (fields.list('imgs_url') ?? []).filter(isObject).map(readImage),
      }
    } catch {
      return undefined
    }
  }
}

const isObject = (value: unknown) => typeof value === 'object' && value !== null && !Array.isArray(value)

function readImage(json: unknown): DeckImage {
  const fields = new JsonFields(json)
  return {
    title: fields.text('title'),
    url: fields.text('url'),
    width: fields.integer('width'),
    height: fields.integer('height'),
  }
}

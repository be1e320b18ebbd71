import { makeObservable, observableRef, reaction, runInAction } from 'mobx'
import { currentUserId } from '../../core/currentUserId'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageAtModel } from '../../model/message/MessageAtModel'
import { MessageFields } from '../../model/message/MessageFields'
import type { MessageUploadModel } from '../../model/message/MessageUploadModel'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { UploadQueue } from '../controller/UploadQueue'
import { MentionField } from './field/MentionField'
import { keepFiles } from './keepFiles'

interface StoredDraft {
  text: string
  mentions: readonly MessageAtModel[]
  files: readonly MessageUploadModel[]
  quoted?: unknown
}

const saveAfter = 500

const drafts = new Map<string, ComposerDraft>()

/** What the user has put together in one conversation and not sent yet. It outlives the screen, and the app. */
export class ComposerDraft {
  static of(imGroupId: ImGroupId): ComposerDraft {
    const draft = drafts.get(imGroupId) ?? new ComposerDraft(imGroupId)
    drafts.set(imGroupId, draft)
    return draft
  }

  readonly field = new MentionField()
  readonly uploads: UploadQueue
  quoted: GroupChatMessageModel | undefined

  private readonly key: string
  private readonly endings: (() => void)[]

  private constructor(imGroupId: ImGroupId) {
    this.key = `composer-draft-${currentUserId()}-${imGroupId}`
    this.uploads = UploadQueue.of(imGroupId)
    makeObservable(this, { quoted: observableRef })
    this.restore()
    this.endings = [
      reaction(
        () => this.content,
        () => this.save(),
        { delay: saveAfter },
      ),
      appLifecycle.observe((state) => state === 'paused' && this.save()),
      keepFiles(this.uploads, imGroupId),
    ]
  }

  /** Call it once the draft has been sent: a phone that stops the app now must not offer it again. */
  save(): void {
    const { storage } = locator.find(StorageService)
    if (this.content) storage.set(this.key, this.content)
    else if (storage.get(this.key) !== undefined) storage.remove(this.key)
  }

  /** The service has refused it. What was written meanwhile comes behind it. */
  takeBack({ text, mentions, files }: StoredDraft): void {
    const { field, uploads } = this
    field.replace([text, field.text].filter(Boolean).join('\n'), [...mentions, ...field.mentions])
    uploads.restore(files)
  }

  close(): void {
    this.save()
    for (const end of this.endings) end()
  }

  /** As JSON text; empty when there is nothing to keep. */
  private get content(): string {
    const { text, mentions } = this.field
    const draft: StoredDraft = { text, mentions, files: this.uploads.files, quoted: this.quoted?.toJson() }
    return text || draft.files.length > 0 || draft.quoted ? JSON.stringify(draft) : ''
  }

  private restore(): void {
    const stored = locator.find(StorageService).storage.get(this.key)
    if (typeof stored !== 'string') return
    try {
      const { text, mentions, files, quoted } = JSON.parse(stored) as StoredDraft
      const fields = MessageFields.read(quoted)
      this.field.replace(text, mentions)
      if (this.uploads.files.length === 0) this.uploads.restore(files)
      runInAction(() => {
        this.quoted = fields && new GroupChatMessageModel(fields)
      })
    } catch {
      console.warn(`The draft "${this.key}" can't be read.`)
    }
  }
}

session.onRelease(() => {
  for (const draft of drafts.values()) draft.close()
  drafts.clear()
})

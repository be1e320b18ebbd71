import { computed, makeObservable, observableRef, runInAction, untracked } from 'mobx'
import { currentUserId } from '../../core/currentUserId'
import { session } from '../../core/Session'
import type { ImGroupId } from '../../model/group/ids'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageAtModel } from '../../model/message/MessageAtModel'
import { MessageFields } from '../../model/message/MessageFields'
import type { MessageUploadModel } from '../../model/message/MessageUploadModel'
import { UploadQueue } from '../controller/UploadQueue'
import { CrossTabStorageEntry } from './CrossTabStorageEntry'
import { MentionField } from './field/MentionField'
import { retainDraftFiles } from './retainDraftFiles'

interface StoredDraftText {
  text: string
  /** Of those who were picked: names that were typed by hand are found again. */
  mentions: readonly MessageAtModel[]
  quoted?: unknown
}

interface UnsentDraft extends StoredDraftText {
  files: readonly MessageUploadModel[]
}

const drafts = new Map<string, ComposerDraft>()

/** What the user has put together in one conversation and not sent yet. It outlives the screen, and the app. */
export class ComposerDraft {
  static forGroup(imGroupId: ImGroupId): ComposerDraft {
    const draft = drafts.get(imGroupId) ?? new ComposerDraft(imGroupId)
    drafts.set(imGroupId, draft)
    return draft
  }

  readonly field = new MentionField()
  readonly uploads: UploadQueue
  quotedMessage: GroupChatMessageModel | undefined

  /** Apart from each other: a photo may arrive in one window while the user writes in another. */
  private readonly entries: readonly [
    words: CrossTabStorageEntry<StoredDraftText>,
    files: CrossTabStorageEntry<UnsentDraft['files']>,
  ]
  private readonly stopRetainingFiles: () => void

  private constructor(imGroupId: ImGroupId) {
    const owner = `${currentUserId()}-${imGroupId}`
    const uploads = UploadQueue.forGroup(imGroupId)
    this.uploads = uploads
    makeObservable<this, 'quotedSnapshot'>(this, { quotedMessage: observableRef, quotedSnapshot: computed })
    this.entries = [
      new CrossTabStorageEntry(
        `composer-draft-${owner}`,
        () => this.storedText,
        (words) => this.applyStoredText(words),
        // Not with each letter.
        { saveDelay: 500 },
      ),
      new CrossTabStorageEntry<UnsentDraft['files']>(
        `composer-files-${owner}`,
        () => (uploads.filesToPersist.length > 0 ? uploads.filesToPersist : undefined),
        (files = []) => uploads.syncFromOtherTab(files),
        { restore: (files = []) => uploads.restore(files) },
      ),
    ]
    this.stopRetainingFiles = retainDraftFiles(uploads, imGroupId)
  }

  /** Call it once the draft has been sent: a phone that stops the app now must not offer it again. */
  save(): void {
    for (const entry of this.entries) entry.save()
  }

  /** The service has refused it. What was written meanwhile comes behind it. */
  restoreRejected({ text, mentions, files }: UnsentDraft): void {
    const { field, uploads } = this
    field.setText([text, field.text].filter(Boolean).join('\n'), [...mentions, ...field.pickedMentions])
    uploads.restore(files)
  }

  close(): void {
    for (const entry of this.entries) entry.close()
    this.stopRetainingFiles()
  }

  /** As it was when the answer was begun: what others do with it since is no change of the draft. */
  private get quotedSnapshot(): Record<string, unknown> | undefined {
    const { quotedMessage } = this
    return quotedMessage && untracked(() => quotedMessage.toJson())
  }

  private get storedText(): StoredDraftText | undefined {
    const { text, pickedMentions: mentions } = this.field
    const quoted = this.quotedSnapshot
    return text || quoted ? { text, mentions, quoted } : undefined
  }

  private applyStoredText({ text, mentions, quoted }: StoredDraftText = { text: '', mentions: [] }): void {
    const fields = MessageFields.read(quoted)
    this.field.setText(text, mentions)
    runInAction(() => {
      this.quotedMessage = fields && new GroupChatMessageModel(fields)
    })
  }
}

session.onSignOut(() => {
  for (const draft of drafts.values()) draft.close()
  drafts.clear()
})

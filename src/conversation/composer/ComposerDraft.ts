import { computed, makeObservable, observableRef, runInAction, untracked } from 'mobx'
import { currentUserId } from '../../core/currentUserId'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import type { ImGroupId } from '../../model/group/ids'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageAtModel } from '../../model/message/MessageAtModel'
import { MessageFields } from '../../model/message/MessageFields'
import type { MessageUploadModel } from '../../model/message/MessageUploadModel'
import { AttachmentUploads } from '../controller/AttachmentUploads'
import { CrossTabStorageEntry } from './CrossTabStorageEntry'
import { MentionField } from './field/MentionField'
import { retainDraftFiles } from './retainDraftFiles'

interface StoredDraftText {
  text: string
  /** The mentions picked from the list. Names that were typed by hand are recognized again. */
  mentions: readonly MessageAtModel[]
  quoted?: unknown
}

interface UnsentDraft extends StoredDraftText {
  files: readonly MessageUploadModel[]
}

const drafts = new Map<string, ComposerDraft>()

/** The unsent message in one conversation. Persisted, so that it survives closing the conversation and the app. */
export class ComposerDraft {
  static forGroup(imGroupId: ImGroupId): ComposerDraft {
    const draft = drafts.get(imGroupId) ?? new ComposerDraft(imGroupId)
    drafts.set(imGroupId, draft)
    return draft
  }

  readonly field = new MentionField()
  readonly uploads: AttachmentUploads
  quotedMessage: GroupChatMessageModel | undefined

  /** Stored separately, because one tab may finish an upload while the user is typing in another. */
  private readonly entries: readonly [
    text: CrossTabStorageEntry<StoredDraftText>,
    files: CrossTabStorageEntry<UnsentDraft['files']>,
  ]
  private readonly stopRetainingFiles: () => void

  private constructor(imGroupId: ImGroupId) {
    const draftId = `${currentUserId()}-${imGroupId}`
    const uploads = AttachmentUploads.forGroup(imGroupId)
    this.uploads = uploads
    makeObservable<this, 'quotedSnapshot'>(this, { quotedMessage: observableRef, quotedSnapshot: computed })
    this.entries = [
      new CrossTabStorageEntry(
        `composer-draft-${draftId}`,
        () => this.storedText,
        (stored) => this.applyStoredText(stored),
        // Don't save after every keystroke.
        { saveDelay: 500 },
      ),
      new CrossTabStorageEntry<UnsentDraft['files']>(
        `composer-files-${draftId}`,
        () => (uploads.filesToPersist.length > 0 ? uploads.filesToPersist : undefined),
        (files = []) => uploads.syncFromOtherTab(files),
        { restore: (files = []) => uploads.restoreFiles(files) },
      ),
    ]
    this.stopRetainingFiles = retainDraftFiles(uploads, imGroupId)
  }

  /** Saves immediately. Call this after sending, or an app that is killed now will restore the sent draft. */
  save(): void {
    for (const entry of this.entries) entry.save()
  }

  /** Puts a rejected message back into the composer, in front of anything written in the meantime. */
  restoreRejected({ text, mentions, files }: UnsentDraft): void {
    const { field, uploads } = this
    field.setText([text, field.text].filter(Boolean).join('\n'), [...mentions, ...field.pickedMentions])
    uploads.restoreFiles(files)
  }

  close(): void {
    for (const entry of this.entries) entry.close()
    this.stopRetainingFiles()
  }

  /**
   * The quoted message as it was when the user started to reply. Edits and reactions since then don't change the draft.
   */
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

sessionLifecycle.onSignOut(() => {
  for (const draft of drafts.values()) draft.close()
  drafts.clear()
})

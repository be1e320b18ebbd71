import { computed, makeObservable, observableRef, runInAction, untracked } from 'mobx'
import { currentUserId } from '../../core/currentUserId'
import { session } from '../../core/Session'
import type { ImGroupId } from '../../model/group/ids'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageAtModel } from '../../model/message/MessageAtModel'
import { MessageFields } from '../../model/message/MessageFields'
import type { MessageUploadModel } from '../../model/message/MessageUploadModel'
import { UploadQueue } from '../controller/UploadQueue'
import { MentionField } from './field/MentionField'
import { keepFiles } from './keepFiles'
import { SharedEntry } from './SharedEntry'

interface Words {
  text: string
  /** Of those who were picked: names that were typed by hand are found again. */
  mentions: readonly MessageAtModel[]
  quoted?: unknown
}

interface Unsent extends Words {
  files: readonly MessageUploadModel[]
}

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

  /** Apart from each other: a photo may arrive in one window while the user writes in another. */
  private readonly entries: readonly [words: SharedEntry<Words>, files: SharedEntry<Unsent['files']>]
  private readonly stopKeepingFiles: () => void

  private constructor(imGroupId: ImGroupId) {
    const owner = `${currentUserId()}-${imGroupId}`
    const uploads = UploadQueue.of(imGroupId)
    this.uploads = uploads
    makeObservable<this, 'quotedThen'>(this, { quoted: observableRef, quotedThen: computed })
    this.entries = [
      new SharedEntry(
        `composer-draft-${owner}`,
        () => this.words,
        (words) => this.write(words),
        // Not with each letter.
        { saveAfter: 500 },
      ),
      new SharedEntry<Unsent['files']>(
        `composer-files-${owner}`,
        () => (uploads.unsent.length > 0 ? uploads.unsent : undefined),
        (files = []) => uploads.follow(files),
        { restore: (files = []) => uploads.restore(files) },
      ),
    ]
    this.stopKeepingFiles = keepFiles(uploads, imGroupId)
  }

  /** Call it once the draft has been sent: a phone that stops the app now must not offer it again. */
  save(): void {
    for (const entry of this.entries) entry.save()
  }

  /** The service has refused it. What was written meanwhile comes behind it. */
  takeBack({ text, mentions, files }: Unsent): void {
    const { field, uploads } = this
    field.replace([text, field.text].filter(Boolean).join('\n'), [...mentions, ...field.picked])
    uploads.restore(files)
  }

  close(): void {
    for (const entry of this.entries) entry.close()
    this.stopKeepingFiles()
  }

  /** As it was when the answer was begun: what others do with it since is no change of the draft. */
  private get quotedThen(): Record<string, unknown> | undefined {
    const { quoted } = this
    return quoted && untracked(() => quoted.toJson())
  }

  private get words(): Words | undefined {
    const { text, picked: mentions } = this.field
    const quoted = this.quotedThen
    return text || quoted ? { text, mentions, quoted } : undefined
  }

  private write({ text, mentions, quoted }: Words = { text: '', mentions: [] }): void {
    const fields = MessageFields.read(quoted)
    this.field.replace(text, mentions)
    runInAction(() => {
      this.quoted = fields && new GroupChatMessageModel(fields)
    })
  }
}

session.onRelease(() => {
  for (const draft of drafts.values()) draft.close()
  drafts.clear()
})

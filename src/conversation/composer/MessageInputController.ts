import { action, computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx'
import { showFailToast, showInfoToast } from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { GameCategory } from '../../model/game/gameStates'
import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { MessageAtModel } from '../../model/message/MessageAtModel'
import { gameCatalogPage } from '../../routes/pages'
import type { MessageInputChooseType } from '../../ui/media/MessageInputChooseType'
import { PhotoUtils } from '../../ui/media/PhotoUtils'
import { importedPhotos } from '../../ui/media/picker/importedPhotos'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { BlueToothManager } from '../../voice/BlueToothManager'
import type { GroupChatMessageController } from '../controller/GroupChatMessageController'
import { ComposerDraft } from './ComposerDraft'
import type { MentionField } from './field/MentionField'
import { MentionQuery } from './field/MentionQuery'
import { GroupInviteLink } from './GroupInviteLink'
import { MentionPicker } from './picker/MentionPicker'
import { ModalBottomSheetUtils } from './picker/ModalBottomSheetUtils'
import type { AudioWaveLogic } from './voice/AudioWaveLogic'

const maxMentions = 20
const maxFiles = 9

/** Controller of a conversation's composer. */
export class MessageInputController {
  /** True while the attachment menu is hidden. */
  hasChooserValue = true
  /** Set while the user is dictating, or about to. */
  dictation: AudioWaveLogic | undefined
  private readonly draft: ComposerDraft
  private readonly inviteLink: GroupInviteLink
  private disposers: (() => void)[] = []

  constructor(readonly chat: GroupChatMessageController) {
    const { imGroupId } = chat.group
    this.draft = ComposerDraft.forGroup(imGroupId)
    this.inviteLink = new GroupInviteLink(imGroupId)
    makeObservable(this, {
      hasChooserValue: observable,
      dictation: observableRef,
      hasText: computed,
      hasFiles: computed,
      hasUnfinishedUpload: computed,
      toggleAttachmentMenu: action,
      dismiss: action,
      closeAttachmentMenu: action,
    })
  }

  onInit(): void {
    const { chat, draft, field } = this
    if (draft.quotedMessage) void chat.sender.restoreQuote(draft.quotedMessage)
    // The same conversation may also be open further down the page stack. Its callbacks are restored on close, because
    // the field outlives both pages and would keep them in memory.
    const { onTextInserted: previousOnTextInserted, getMentionableUsers: previousGetMentionableUsers } = field
    // Some keyboards insert a space in front of the "@".
    const handleTextInserted = (inserted: string) => {
      if (/^\s?[@＠]$/.test(inserted) && !this.chat.group.isZorviGroup) void this.openMentionPicker()
    }
    runInAction(() => {
      field.onTextInserted = handleTextInserted
      field.getMentionableUsers = () => this.mentionableUsers
    })
    this.disposers = [
      action(() => {
        if (field.onTextInserted !== handleTextInserted) return
        field.onTextInserted = previousOnTextInserted
        field.getMentionableUsers = previousGetMentionableUsers
      }),
      reaction(
        () => draft.quotedMessage,
        (quoted) => {
          chat.quotedMessage = quoted
        },
      ),
      reaction(
        () => chat.quotedMessage,
        (quoted) => {
          if (quoted === draft.quotedMessage) return
          draft.quotedMessage = quoted
          if (quoted) field.focus()
        },
      ),
      locator
        .put(BlueToothManager, () => new BlueToothManager())
        .onDoubleClick(() => void this.startRecognition()),
    ]
  }

  onClose(): void {
    for (const dispose of this.disposers) dispose()
    this.dictation?.insertAndClose()
    this.draft.save()
  }

  get field(): MentionField {
    return this.draft.field
  }

  get hasText(): boolean {
    return /\S/.test(this.field.text)
  }

  get hasFiles(): boolean {
    return this.chat.uploads.files.length > 0
  }

  /** True if an attachment is still being read or uploaded, or has failed. */
  get hasUnfinishedUpload(): boolean {
    const { isReadingFiles, files } = this.chat.uploads
    return isReadingFiles || files.some(({ status }) => status !== 'success')
  }

  async send(): Promise<void> {
    const { field } = this
    if (this.hasUnfinishedUpload || !(this.hasText || this.hasFiles)) return
    const { text, mentions } = field.publicContent
    if (mentions.length > maxMentions) return this.showMentionLimitError()
    for (const { id, name } of mentions) inAppLogUtil.logInfo(`${id}:${name}`)
    field.setText('', [])
    await this.sendContent(text, mentions)
  }

  /**
   * Sends the text, and the photos if all of them are uploaded. If the message is rejected, puts both back into the
   * composer.
   */
  protected async sendContent(text: string, mentions: readonly MessageAtModel[] = []): Promise<void> {
    const { chat, draft } = this
    const files = this.hasUnfinishedUpload ? [] : chat.uploads.onUploadFile()
    const sendResult = chat.sender.sendMessage({ text, mentions, files })
    draft.save()
    if (!(await sendResult)) draft.restoreRejected({ text, mentions, files })
  }

  /** Attaches photos, given as local paths. Leaves out those beyond the ninth and tells the user. */
  attachPhotos(paths: readonly string[]): void {
    const { uploads } = this.chat
    const newPaths = paths.filter((path) => !uploads.files.some((file) => file.path === path))
    const freeSlots = maxFiles - uploads.files.length
    if (newPaths.length > freeSlots) showInfoToast(S.current.supportsUploadingUpToZdImages(maxFiles))
    uploads.onAddImage(newPaths.slice(0, freeSlots))
  }

  /**
   * Attaches each file as soon as it has been read, because the system may kill the app before the last one is done.
   */
  private async attachFiles(files: readonly File[]): Promise<void> {
    await this.chat.uploads.trackReading(async () => {
      for (const file of files) this.attachPhotos(await importedPhotos.add([file]))
    })
  }

  insertText(text: string): void {
    this.field.insert(text)
  }

  /** Inserts "@", the name and a space at the caret. */
  insertMentionExternal(id: string, fullName: string): void {
    const name = fullName.trim()
    if (!id || !name || !this.canMentionOrShowError()) return
    this.field.insert(`@${name} `, { id, name })
    this.field.focus()
  }

  mentionAssistant(): void {
    const assistant = this.chat.members.groupUsers.find(({ id }) => id === assistantId)
    this.insertMentionExternal(assistantId, assistant?.usernick || assistant?.username || 'Zorvi')
  }

  toggleAttachmentMenu(): void {
    this.field.blur()
    this.hasChooserValue = !this.hasChooserValue
    if (!this.hasChooserValue && !this.chat.group.isZorviGroup) void this.inviteLink.load()
  }

  async handleAttachmentOption(type: MessageInputChooseType): Promise<void> {
    await PhotoUtils.goToTemplatePhotoDialog(type, (result) => {
      if (Array.isArray(result)) {
        if (result.length > 0) this.closeAttachmentMenu()
        void this.attachFiles(result)
      } else if (result === 'share') void this.inviteLink.share()
      else if (result === 'game') this.openGameCenter('script', S.current.plots)
      else if (result === 'character') this.openGameCenter('persona', S.current.characters)
      else showInfoToast(S.current.comingSoon)
    })
  }

  /** Opens the game catalog. A game that is started there is announced in this group. */
  private openGameCenter(category: GameCategory, title: string): void {
    const { imGroupId } = this.chat.group
    this.closeAttachmentMenu()
    // Let the closing attachment menu return the focus first, so that it ends up there again after the catalog is
    // closed.
    setTimeout(() => void gameCatalogPage.open({ parentGroupId: imGroupId, title, category }))
  }

  /** Starts dictation into the text field. */
  async startRecognition(): Promise<void> {
    const page = navigator.top
    // Load the view as well. If that failed later, the conversation couldn't be rendered.
    const [{ AudioWaveLogic }] = await Promise.all([
      import('./voice/AudioWaveLogic'),
      import('./voice/DictationView'),
    ])
    // The user may have opened another page while the code was loading.
    if (this.dictation || page?.name !== '/GroupChatMessagePage' || navigator.top !== page) return
    runInAction(() => {
      this.dismiss()
      this.dictation = new AudioWaveLogic(
        this.field,
        action(() => {
          this.dictation = undefined
          // Dictation also ends when the app goes to the background, where it may be killed at any moment.
          this.draft.save()
        }),
      )
    })
    await this.dictation!.start()
  }

  closeAttachmentMenu(): void {
    this.hasChooserValue = true
  }

  /** Hides the attachment menu and the keyboard. */
  dismiss(): void {
    this.closeAttachmentMenu()
    this.field.blur()
  }

  /** Call when the keyboard was closed. The attachment menu stays open. */
  handleKeyboardHidden(): void {
    this.field.blur()
  }

  /** Lets the user pick members to mention. Call when they have typed "@". */
  private async openMentionPicker(): Promise<void> {
    const { chat, field } = this
    const { members } = chat
    const page = navigator.top
    if (field.mentionQuery || !this.canMentionOrShowError()) return
    const search = new MentionQuery(field)
    field.mentionQuery = search
    try {
      if (members.groupUsers.length === 0 && !(await members.getGroupMembers())) return
      const { groupUsers } = members
      const picker = new MentionPicker(
        groupUsers.find(({ id }) => id === assistantId),
        groupUsers.filter(({ id }) => id !== assistantId && id !== chat.currentUserId),
        search,
      )
      // The user may have moved on while the members were loading.
      if (picker.shouldClose || navigator.top !== page) return
      await ModalBottomSheetUtils.showContactPickerModal(picker)
      for (const { id = '', usernick, username = '' } of picker.selected) {
        const name = (usernick || username).trim()
        search.replaceWith(`${name} `, { id, name })
      }
      field.focus()
    } finally {
      field.mentionQuery = undefined
    }
  }

  /** Returns false and shows an error if the text already contains as many mentions as allowed. */
  private canMentionOrShowError(): boolean {
    const isBelowLimit = this.field.mentions.length < maxMentions
    if (!isBelowLimit) this.showMentionLimitError()
    return isBelowLimit
  }

  private showMentionLimitError(): void {
    showFailToast(S.current.supportsMentioningUpToPeopleAtTheSameTime)
  }

  /**
   * Everyone except the user, with each name they can be mentioned by. Trimmed, because keyboards leave a space after
   * some names.
   */
  private get mentionableUsers(): readonly MessageAtModel[] {
    const { currentUserId, members } = this.chat
    const contacts = locator.maybeFind(ContactPersonDatabaseController)
    const memberNames = members.groupUsers
      .filter(({ id }) => id !== currentUserId)
      .flatMap(({ id = '', usernick, username }) => {
        const publicName = (usernick || username || '').trim()
        return [
          { id, name: usernick?.trim() ?? '' },
          { id, name: username?.trim() ?? '' },
          { id, name: contacts?.remarkNameOf(id)?.trim() ?? '', publicName },
        ]
      })
    return [{ id: assistantId, name: members.zorviNickName }, ...memberNames].filter(({ name }) => name)
  }
}

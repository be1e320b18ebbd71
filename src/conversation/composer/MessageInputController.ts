import { action, computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx'
import { showFailToast, showInfoToast } from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { GameCategory } from '../../model/game/gameStates'
import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { MessageAtModel } from '../../model/message/MessageAtModel'
import { gameCenter } from '../../routes/pages'
import type { MessageInputChooseType } from '../../ui/media/MessageInputChooseType'
import { PhotoUtils } from '../../ui/media/PhotoUtils'
import { photoLibrary } from '../../ui/media/picker/photoLibrary'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { BlueToothManager } from '../../voice/BlueToothManager'
import type { GroupChatMessageController } from '../controller/GroupChatMessageController'
import { ComposerDraft } from './ComposerDraft'
import type { MentionField } from './field/MentionField'
import { MentionSearch } from './field/MentionSearch'
import { GroupInviteLink } from './GroupInviteLink'
import { ContactPicker } from './picker/ContactPicker'
import { ModalBottomSheetUtils } from './picker/ModalBottomSheetUtils'
import type { AudioWaveLogic } from './voice/AudioWaveLogic'

const maxMentions = 20
const maxFiles = 9

/** What the user is writing in one conversation. */
export class MessageInputController {
  /** The chooser under the field is hidden. */
  hasChooserValue = true
  /** The user dictates, or is about to. */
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
    // The conversation may be open below, too. The field outlives both, and would hold their whole pages.
    const { onTextInserted: insertedBelow, getMentionableUsers: peopleBelow } = field
    // Some keyboards put a blank in front of it.
    const onInserted = (inserted: string) => {
      if (/^\s?[@＠]$/.test(inserted) && !this.chat.group.isZorviGroup) void this.openMentionPicker()
    }
    runInAction(() => {
      field.onTextInserted = onInserted
      field.getMentionableUsers = () => this.mentionableUsers
    })
    this.disposers = [
      action(() => {
        if (field.onTextInserted !== onInserted) return
        field.onTextInserted = insertedBelow
        field.getMentionableUsers = peopleBelow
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
    for (const end of this.disposers) end()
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

  /** Some attachment has just been picked, is still on its way, or has failed. */
  get hasUnfinishedUpload(): boolean {
    const { isReadingFiles, files } = this.chat.uploads
    return isReadingFiles || files.some(({ status }) => status !== 'success')
  }

  async send(): Promise<void> {
    const { field } = this
    if (this.hasUnfinishedUpload || !(this.hasText || this.hasFiles)) return
    const { text, mentions } = field
    if (mentions.length > maxMentions) return this.showMentionLimitError()
    for (const { id, name } of mentions) inAppLogUtil.logInfo(`${id}:${name}`)
    field.setText('', [])
    await this.sendContent(text, mentions)
  }

  /** With the photos, if all are there. What the service refuses comes back into the field. */
  protected async sendContent(text: string, mentions: readonly MessageAtModel[] = []): Promise<void> {
    const { chat, draft } = this
    const files = this.hasUnfinishedUpload ? [] : chat.uploads.onUploadFile()
    const sending = chat.sender.sendMessage({ text, mentions, files })
    draft.save()
    if (!(await sending)) draft.restoreRejected({ text, mentions, files })
  }

  /** Photos, as local paths. Those beyond the ninth are left out, and the user hears of it. */
  attachPhotos(paths: readonly string[]): void {
    const { uploads } = this.chat
    const added = paths.filter((path) => !uploads.files.some((file) => file.path === path))
    const room = maxFiles - uploads.files.length
    if (added.length > room) showInfoToast(S.current.supportsUploadingUpToZdImages(maxFiles))
    uploads.onAddImage(added.slice(0, room))
  }

  /** Each is attached as soon as it has been looked at: the phone may stop the app before the last one is. */
  private async attachFiles(files: readonly File[]): Promise<void> {
    await this.chat.uploads.trackReading(async () => {
      for (const file of files) this.attachPhotos(await photoLibrary.add([file]))
    })
  }

  /** Writes it at the caret. */
  insertText(text: string): void {
    this.field.insert(text)
  }

  /** Writes "@", the name and a blank at the caret. */
  insertMentionExternal(id: string, fullName: string): void {
    const name = fullName.trim()
    if (!id || !name || !this.checkMentionLimit()) return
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

  /** A game that is started there is announced here. */
  private openGameCenter(category: GameCategory, title: string): void {
    const { imGroupId } = this.chat.group
    this.closeAttachmentMenu()
    // The chooser gives the focus back first: there it belongs when the catalogue closes.
    setTimeout(() => void gameCenter.open({ parentGroupId: imGroupId, title, category }))
  }

  async startRecognition(): Promise<void> {
    const page = navigator.top
    // What shows it has to be there, too: the conversation could not be drawn without.
    const [{ AudioWaveLogic }] = await Promise.all([
      import('./voice/AudioWaveLogic'),
      import('./voice/DictationView'),
    ])
    // Nobody dictates what they can't see.
    if (this.dictation || page?.name !== '/GroupChatMessagePage' || navigator.top !== page) return
    runInAction(() => {
      this.dismiss()
      this.dictation = new AudioWaveLogic(
        this.field,
        action(() => {
          this.dictation = undefined
          // The app may have gone to the back, and be stopped at any moment.
          this.draft.save()
        }),
      )
    })
    await this.dictation!.start()
  }

  closeAttachmentMenu(): void {
    this.hasChooserValue = true
  }

  /** The user has turned to something else: hides the chooser and the keyboard. */
  dismiss(): void {
    this.closeAttachmentMenu()
    this.field.blur()
  }

  /** The user has put the keyboard away, perhaps to see the chooser. */
  handleKeyboardHidden(): void {
    this.field.blur()
  }

  /** The user has typed "@". */
  private async openMentionPicker(): Promise<void> {
    const { chat, field } = this
    const { members } = chat
    const page = navigator.top
    if (field.mentionSearch || !this.checkMentionLimit()) return
    const search = new MentionSearch(field)
    field.mentionSearch = search
    try {
      if (members.groupUsers.length === 0 && !(await members.getGroupMembers())) return
      const { groupUsers } = members
      const picker = new ContactPicker(
        groupUsers.find(({ id }) => id === assistantId),
        groupUsers.filter(({ id }) => id !== assistantId && id !== chat.currentUserId),
        search,
      )
      // The members may have come late.
      if (picker.shouldClose || navigator.top !== page) return
      await ModalBottomSheetUtils.showContactPickerModal(picker)
      for (const { id = '', usernick, username = '' } of picker.selected) {
        const name = (usernick || username).trim()
        search.replaceQuery(`${name} `, { id, name })
      }
      field.focus()
    } finally {
      field.mentionSearch = undefined
    }
  }

  private checkMentionLimit(): boolean {
    const hasRoom = this.field.mentions.length < maxMentions
    if (!hasRoom) this.showMentionLimitError()
    return hasRoom
  }

  private showMentionLimitError(): void {
    showFailToast(S.current.supportsMentioningUpToPeopleAtTheSameTime)
  }

  /** Everybody but the user, by each name that they may be written with. Keyboards leave a blank behind some. */
  private get mentionableUsers(): readonly MessageAtModel[] {
    const { currentUserId, members } = this.chat
    const contacts = locator.maybeFind(ContactPersonDatabaseController)
    const named = members.groupUsers
      .filter(({ id }) => id !== currentUserId)
      .flatMap(({ id = '', usernick, username }) =>
        [usernick, username, contacts?.remarkNameOf(id)].map((name) => ({ id, name: name?.trim() ?? '' })),
      )
    return [{ id: assistantId, name: members.zorviNickName }, ...named].filter(({ name }) => name)
  }
}

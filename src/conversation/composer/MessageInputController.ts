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
import { GroupInvitation } from './GroupInvitation'
import { ContactPicker } from './picker/ContactPicker'
import { ModalBottomSheetUtils } from './picker/ModalBottomSheetUtils'
import type { AudioWaveLogic } from './voice/AudioWaveLogic'

const mostMentions = 20
const mostFiles = 9

/** What the user is writing in one conversation. */
export class MessageInputController {
  /** The chooser under the field is hidden. */
  hasChooserValue = true
  /** The user dictates, or is about to. */
  dictation: AudioWaveLogic | undefined
  private readonly draft: ComposerDraft
  private readonly invitation: GroupInvitation
  private endings: (() => void)[] = []

  constructor(readonly chat: GroupChatMessageController) {
    const { imGroupId } = chat.group
    this.draft = ComposerDraft.of(imGroupId)
    this.invitation = new GroupInvitation(imGroupId)
    makeObservable(this, {
      hasChooserValue: observable,
      dictation: observableRef,
      hasText: computed,
      hasFiles: computed,
      hasUnfinishedUpload: computed,
      toggleChooser: action,
      dismiss: action,
      closeChooser: action,
    })
  }

  onInit(): void {
    const { chat, draft, field } = this
    if (draft.quoted) void chat.sending.resumeQuote(draft.quoted)
    // The conversation may be open below, too. The field outlives both, and would hold their whole pages.
    const { onInserted: insertedBelow, people: peopleBelow } = field
    // Some keyboards put a blank in front of it.
    const onInserted = (inserted: string) => {
      if (/^\s?[@＠]$/.test(inserted) && !this.chat.group.isZorvi) void this.pickMention()
    }
    runInAction(() => {
      field.onInserted = onInserted
      field.people = () => this.people
    })
    this.endings = [
      action(() => {
        if (field.onInserted !== onInserted) return
        field.onInserted = insertedBelow
        field.people = peopleBelow
      }),
      reaction(
        () => draft.quoted,
        (quoted) => {
          chat.quotedMessage = quoted
        },
      ),
      reaction(
        () => chat.quotedMessage,
        (quoted) => {
          if (quoted === draft.quoted) return
          draft.quoted = quoted
          if (quoted) field.focus()
        },
      ),
      locator
        .put(BlueToothManager, () => new BlueToothManager())
        .onDoubleClick(() => void this.startRecognition()),
    ]
  }

  onClose(): void {
    for (const end of this.endings) end()
    this.dictation?.finish()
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
    const { isReading, files } = this.chat.uploads
    return isReading || files.some(({ status }) => status !== 'success')
  }

  async send(): Promise<void> {
    const { field } = this
    if (this.hasUnfinishedUpload || !(this.hasText || this.hasFiles)) return
    const { text, mentions } = field
    if (mentions.length > mostMentions) return this.refuseMention()
    for (const { id, name } of mentions) inAppLogUtil.logInfo(`${id}:${name}`)
    field.replace('', [])
    await this.deliver(text, mentions)
  }

  /** With the photos, if all are there. What the service refuses comes back into the field. */
  protected async deliver(text: string, mentions: readonly MessageAtModel[] = []): Promise<void> {
    const { chat, draft } = this
    const files = this.hasUnfinishedUpload ? [] : chat.uploads.onUploadFile()
    const sending = chat.sending.sendMessage({ text, mentions, files })
    draft.save()
    if (!(await sending)) draft.takeBack({ text, mentions, files })
  }

  /** Photos, as local paths. Those beyond the ninth are left out, and the user hears of it. */
  attach(paths: readonly string[]): void {
    const { uploads } = this.chat
    const added = paths.filter((path) => !uploads.files.some((file) => file.path === path))
    const room = mostFiles - uploads.files.length
    if (added.length > room) showInfoToast(S.current.supportsUploadingUpToZdImages(mostFiles))
    uploads.onAddImage(added.slice(0, room))
  }

  /** Each is attached as soon as it has been looked at: the phone may stop the app before the last one is. */
  private async attachFiles(files: readonly File[]): Promise<void> {
    await this.chat.uploads.whileReading(async () => {
      for (const file of files) this.attach(await photoLibrary.add([file]))
    })
  }

  /** Writes it at the caret. */
  insertText(text: string): void {
    this.field.insert(text)
  }

  /** Writes "@", the name and a blank at the caret. */
  insertMentionExternal(id: string, fullName: string): void {
    const name = fullName.trim()
    if (!id || !name || !this.hasRoomForMention()) return
    this.field.insert(`@${name} `, { id, name })
    this.field.focus()
  }

  mentionAssistant(): void {
    const assistant = this.chat.members.groupUsers.find(({ id }) => id === assistantId)
    this.insertMentionExternal(assistantId, assistant?.usernick || assistant?.username || 'Zorvi')
  }

  toggleChooser(): void {
    this.field.blur()
    this.hasChooserValue = !this.hasChooserValue
    if (!this.hasChooserValue && !this.chat.group.isZorvi) void this.invitation.load()
  }

  async choose(type: MessageInputChooseType): Promise<void> {
    await PhotoUtils.goToTemplatePhotoDialog(type, (result) => {
      if (Array.isArray(result)) {
        if (result.length > 0) this.closeChooser()
        void this.attachFiles(result)
      } else if (result === 'share') void this.invitation.shareWithAnotherApp()
      else if (result === 'game') this.openGames('script', S.current.plots)
      else if (result === 'character') this.openGames('persona', S.current.characters)
      else showInfoToast(S.current.comingSoon)
    })
  }

  /** A game that is started there is announced here. */
  private openGames(category: GameCategory, title: string): void {
    const { imGroupId } = this.chat.group
    this.closeChooser()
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

  closeChooser(): void {
    this.hasChooserValue = true
  }

  /** The user has turned to something else: hides the chooser and the keyboard. */
  dismiss(): void {
    this.closeChooser()
    this.field.blur()
  }

  /** The user has put the keyboard away, perhaps to see the chooser. */
  keyboardHidden(): void {
    this.field.blur()
  }

  /** The user has typed "@". */
  private async pickMention(): Promise<void> {
    const { chat, field } = this
    const { members } = chat
    const page = navigator.top
    if (field.search || !this.hasRoomForMention()) return
    const search = new MentionSearch(field)
    field.search = search
    try {
      if (members.groupUsers.length === 0 && !(await members.getGroupMembers())) return
      const { groupUsers } = members
      const picker = new ContactPicker(
        groupUsers.find(({ id }) => id === assistantId),
        groupUsers.filter(({ id }) => id !== assistantId && id !== chat.currentUserId),
        search,
      )
      // The members may have come late.
      if (picker.isOver || navigator.top !== page) return
      await ModalBottomSheetUtils.showContactPickerModal(picker)
      for (const { id = '', usernick, username = '' } of picker.selected) {
        const name = (usernick || username).trim()
        search.replace(`${name} `, { id, name })
      }
      field.focus()
    } finally {
      field.search = undefined
    }
  }

  private hasRoomForMention(): boolean {
    const hasRoom = this.field.mentions.length < mostMentions
    if (!hasRoom) this.refuseMention()
    return hasRoom
  }

  private refuseMention(): void {
    showFailToast(S.current.supportsMentioningUpToPeopleAtTheSameTime)
  }

  /** Everybody but the user, by each name that they may be written with. Keyboards leave a blank behind some. */
  private get people(): readonly MessageAtModel[] {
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

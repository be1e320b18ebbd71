import { makeObservable, observable, runInAction } from 'mobx'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { MessageContentChanged } from '../../core/events/MessageContentChanged'
import { MessageRecalled } from '../../core/events/MessageRecalled'
import { ZorviInfoEvent } from '../../core/events/ZorviInfoEvent'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { onNetworkBack } from '../../core/onNetworkBack'
import { AgoraAboutUtils } from '../../im/AgoraAboutUtils'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MediaItem } from '../../model/product/MediaItem'
import type { VideoItem } from '../../model/product/VideoItem'
import type { ImageItem } from '../../ui/widgets/images/ImageItem'
import { ConversationParts } from './ConversationParts'
import { History } from './History'
import { mediaOf } from './mediaOf'
import { Receiving } from './Receiving'
import { Sending } from './Sending'
import { TaskProgress } from './TaskProgress'
import { UploadQueue } from './UploadQueue'

/** How long a message flashes to which the list has been moved. */
const flash = 1000

/** One open conversation. From `onInit` to `onClose` it follows by itself what happens in its group. */
export class GroupChatMessageController {
  showScrollToBottom = false
  /** A game room that shows only the two newest messages. */
  isCompactMode = false
  /** The cover that a bubble has found for a message, or the drawing in its place, by the messaging service's id of it. */
  readonly coverUrlCache = observable.map<string, string>()
  /** Moves the list to a message; the screen fills it in. */
  scrollTo: (message: GroupChatMessageModel) => void | Promise<void> = () => {}

  readonly history: History
  readonly receiving: Receiving
  readonly sending: Sending
  readonly uploads: UploadQueue
  readonly tasks = new TaskProgress()
  private readonly conversation: ConversationParts
  private endings: (() => void)[] = []
  /** For a message of long ago. */
  private isSearching = false

  constructor(
    readonly group: GroupChat,
    { isGameRoom = false } = {},
  ) {
    this.uploads = UploadQueue.of(group.imGroupId)
    this.conversation = new ConversationParts(group, isGameRoom)
    this.history = new History(this.conversation)
    this.receiving = new Receiving(this.conversation, this.history, this.tasks)
    this.sending = new Sending(this.conversation)
    makeObservable(this, { showScrollToBottom: observable, isCompactMode: observable })
  }

  onInit(): void {
    const { receiving, conversation } = this
    this.uploads.resume()
    this.endings = [
      conversation.members.follow(),
      conversation.voices.open(),
      this.tasks.changed.cancel,
      eventBus.on(AgoraMessageEvent, ({ message }) => receiving.appendMessage(message)),
      eventBus.on(MessageContentChanged, ({ message }) => receiving.replaceMessage(message)),
      eventBus.on(MessageRecalled, ({ messages }) => {
        receiving.removeRecalled(messages)
        for (const { id } of messages) this.sending.dropQuote(id)
      }),
      eventBus.on(ZorviInfoEvent, (event) => conversation.members.renameAssistant(event)),
      onNetworkBack(() => this.forgetMissingCovers()),
      eventBus.onText((text) => {
        if (text === 'showCustomOverlay') conversation.list.pause()
        if (text === 'hideCustomOverlay') conversation.list.resume()
      }),
    ]
  }

  onClose(): void {
    for (const end of this.endings) end()
    this.isSearching = false
  }

  /** There is a connection again. */
  reconnected(): void {
    this.conversation.list.doubtLoading()
    void this.history.goOn()
  }

  /** Newest first. */
  get messageList(): readonly GroupChatMessageModel[] {
    return this.conversation.list.messages
  }

  /** The message that the next one answers. */
  get quotedMessage(): GroupChatMessageModel | undefined {
    return this.sending.quotedMessage
  }

  set quotedMessage(message: GroupChatMessageModel | undefined) {
    runInAction(() => {
      this.sending.quotedMessage = message
    })
  }

  get members() {
    return this.conversation.members
  }

  get currentUserId(): string {
    return this.conversation.currentUserId
  }

  /**
   * All pictures and films, newest first. Ask when somebody opens one: a row that asked while it is drawn would be
   * drawn again with every message.
   */
  get mediaItems(): MediaItem[] {
    const { list, isGameRoom } = this.conversation
    const media = list.messages.flatMap((message) => mediaOf(message, isGameRoom).reverse())
    return [...new Map(media.map((item) => [item.url, item])).values()]
  }

  get imageItems(): ImageItem[] {
    return this.mediaItems.filter(({ type }) => type === 'image')
  }

  get videoItems(): VideoItem[] {
    return this.mediaItems.filter(({ type }) => type === 'video')
  }

  /** The message was only for this phone, and has done its work. */
  async forget(message: GroupChatMessageModel): Promise<void> {
    runInAction(() => this.conversation.list.remove(message))
    await AgoraAboutUtils.removeLocalMessageWithId(message.imMessageId ?? '', this.group.imGroupId)
  }

  toggleMode(): void {
    runInAction(() => {
      this.isCompactMode = !this.isCompactMode
    })
  }

  /** Shows the message that another one quotes, however long ago it was written. */
  async reIndexMessage(id: string): Promise<void> {
    const { list } = this.conversation
    if (!list.find(id)) {
      const endWait = LoadingUtil.show()
      this.endings.push(endWait)
      this.isSearching = true
      await this.history.goOn()
      while (this.isSearching && !list.find(id) && !this.history.noMoreHistory)
        await this.history.getHistoryMessage()
      endWait()
      // The user has left.
      if (!this.isSearching) return
      this.isSearching = false
    }
    const message = list.find(id)
    if (!message) {
      const isOutOfReach = this.history.earlier === 'outOfReach'
      return showFailToast(
        isOutOfReach ? S.current.networkConnectionFailedPleaseTryAgain : S.current.quotedMessageHasExpired,
      )
    }
    await this.scrollTo(message)
    const highlight = (isHighlighted: boolean) =>
      runInAction(() => {
        message.isHighlighted = isHighlighted
      })
    highlight(true)
    setTimeout(highlight, flash, false)
  }

  /** Without a network there was none to be had. */
  private forgetMissingCovers(): void {
    const { coverUrlCache } = this
    runInAction(() => {
      for (const [id, cover] of coverUrlCache) if (!/^https?:/.test(cover)) coverUrlCache.delete(id)
    })
  }
}

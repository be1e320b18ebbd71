import { makeObservable, observable, runInAction } from 'mobx'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { MessageContentChanged } from '../../core/events/MessageContentChanged'
import { MessageRecalled } from '../../core/events/MessageRecalled'
import { ZorviInfoEvent } from '../../core/events/ZorviInfoEvent'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { onReconnect } from '../../core/onReconnect'
import { AgoraAboutUtils } from '../../im/AgoraAboutUtils'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MediaItem } from '../../model/product/MediaItem'
import type { VideoItem } from '../../model/product/VideoItem'
import type { ImageItem } from '../../ui/widgets/images/ImageItem'
import { IncomingMessages } from './IncomingMessages'
import { MessageHistory } from './MessageHistory'
import { MessageSender } from './MessageSender'
import { mediaOf } from './mediaOf'
import { SharedConversationState } from './SharedConversationState'
import { TaskProgress } from './TaskProgress'
import { UploadQueue } from './UploadQueue'

/** How long a message flashes to which the list has been moved. */
const highlightDurationMs = 1000

/** One open conversation. From `onInit` to `onClose` it follows by itself what happens in its group. */
export class GroupChatMessageController {
  showScrollToBottom = false
  /** A game room that shows only the two newest messages. */
  isCompactMode = false
  /** The cover that a bubble has found for a message, or the drawing in its place, by the messaging service's id of it. */
  readonly coverUrlCache = observable.map<string, string>()
  /** Moves the list to a message; the screen fills it in. */
  scrollTo: (message: GroupChatMessageModel) => void | Promise<void> = () => {}

  readonly history: MessageHistory
  readonly incoming: IncomingMessages
  readonly sender: MessageSender
  readonly uploads: UploadQueue
  readonly tasks = new TaskProgress()
  private readonly sharedState: SharedConversationState
  private disposers: (() => void)[] = []
  /** For a message of long ago. */
  private isSearching = false

  constructor(
    readonly group: GroupChat,
    { isGameRoom = false } = {},
  ) {
    this.uploads = UploadQueue.forGroup(group.imGroupId)
    this.sharedState = new SharedConversationState(group, isGameRoom)
    this.history = new MessageHistory(this.sharedState)
    this.incoming = new IncomingMessages(this.sharedState, this.history, this.tasks)
    this.sender = new MessageSender(this.sharedState)
    makeObservable(this, { showScrollToBottom: observable, isCompactMode: observable })
  }

  onInit(): void {
    const { incoming, sharedState } = this
    this.uploads.retryUploads()
    this.disposers = [
      sharedState.members.watchRemarkNames(),
      sharedState.gameVoices.activate(),
      this.tasks.debouncedRefresh.cancel,
      eventBus.on(AgoraMessageEvent, ({ message }) => incoming.appendMessage(message)),
      eventBus.on(MessageContentChanged, ({ message }) => incoming.replaceMessage(message)),
      eventBus.on(MessageRecalled, ({ messages }) => {
        incoming.removeRecalled(messages)
        for (const { id } of messages) this.sender.clearQuoteOf(id)
      }),
      eventBus.on(ZorviInfoEvent, (event) => sharedState.members.handleAssistantChange(event)),
      onReconnect(() => this.clearMissingCovers()),
      eventBus.onText((text) => {
        if (text === 'showCustomOverlay') sharedState.list.pause()
        if (text === 'hideCustomOverlay') sharedState.list.resume()
      }),
    ]
  }

  onClose(): void {
    for (const end of this.disposers) end()
    this.isSearching = false
  }

  /** There is a connection again. */
  handleReconnect(): void {
    this.sharedState.list.markLoadingAsStale()
    void this.history.retryIfUnreachable()
  }

  /** Newest first. */
  get messageList(): readonly GroupChatMessageModel[] {
    return this.sharedState.list.messages
  }

  /** The message that the next one answers. */
  get quotedMessage(): GroupChatMessageModel | undefined {
    return this.sender.quotedMessage
  }

  set quotedMessage(message: GroupChatMessageModel | undefined) {
    runInAction(() => {
      this.sender.quotedMessage = message
    })
  }

  get members() {
    return this.sharedState.members
  }

  get currentUserId(): string {
    return this.sharedState.currentUserId
  }

  /**
   * All pictures and films, newest first. Ask when somebody opens one: a row that asked while it is drawn would be
   * drawn again with every message.
   */
  get mediaItems(): MediaItem[] {
    const { list, isGameRoom } = this.sharedState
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
  async deleteLocalMessage(message: GroupChatMessageModel): Promise<void> {
    runInAction(() => this.sharedState.list.remove(message))
    await AgoraAboutUtils.removeLocalMessageWithId(message.imMessageId ?? '', this.group.imGroupId)
  }

  toggleMode(): void {
    runInAction(() => {
      this.isCompactMode = !this.isCompactMode
    })
  }

  /** Shows the message that another one quotes, however long ago it was written. */
  async reIndexMessage(id: string): Promise<void> {
    const { list } = this.sharedState
    if (!list.find(id)) {
      const endWait = LoadingUtil.show()
      this.disposers.push(endWait)
      this.isSearching = true
      await this.history.retryIfUnreachable()
      while (this.isSearching && !list.find(id) && !this.history.noMoreHistory)
        await this.history.getHistoryMessage()
      endWait()
      // The user has left.
      if (!this.isSearching) return
      this.isSearching = false
    }
    const message = list.find(id)
    if (!message) {
      const isOutOfReach = this.history.olderMessagesStatus === 'outOfReach'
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
    setTimeout(highlight, highlightDurationMs, false)
  }

  /** Without a network there was none to be had. */
  private clearMissingCovers(): void {
    const { coverUrlCache } = this
    runInAction(() => {
      for (const [id, cover] of coverUrlCache) if (!/^https?:/.test(cover)) coverUrlCache.delete(id)
    })
  }
}

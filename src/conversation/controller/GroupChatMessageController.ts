import { makeObservable, observable, runInAction } from 'mobx'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { MessageRecalled } from '../../core/events/MessageRecalled'
import { MessageUpdated } from '../../core/events/MessageUpdated'
import { ZorviInfoEvent } from '../../core/events/ZorviInfoEvent'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { retryOnReconnect } from '../../core/retryOnReconnect'
import { AgoraAboutUtils } from '../../im/AgoraAboutUtils'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MediaItem } from '../../model/product/MediaItem'
import type { VideoItem } from '../../model/product/VideoItem'
import type { ImageItem } from '../../ui/widgets/images/ImageItem'
import { AttachmentUploads } from './AttachmentUploads'
import { IncomingMessages } from './IncomingMessages'
import { MessageHistory } from './MessageHistory'
import { MessageSender } from './MessageSender'
import { mediaOf } from './mediaOf'
import { RunningTasks } from './RunningTasks'
import { SharedConversationState } from './SharedConversationState'

/** How long a message is highlighted after the list has scrolled to it. */
const highlightDurationMs = 1000

/**
 * Controller of an open conversation. Between `onInit` and `onClose`, it applies all changes in the group by itself.
 */
export class GroupChatMessageController {
  showScrollToBottom = false
  /** True if a game room shows only the two newest messages. */
  isCompactMode = false
  /** URL of the cover image that a bubble has found for its message, or of the placeholder, by messaging-service id. */
  readonly coverUrlCache = observable.map<string, string>()
  /** Scrolls to a message. Set by the screen. */
  scrollTo: (message: GroupChatMessageModel) => void | Promise<void> = () => {}

  readonly history: MessageHistory
  readonly incoming: IncomingMessages
  readonly sender: MessageSender
  readonly uploads: AttachmentUploads
  readonly tasks = new RunningTasks()
  private readonly sharedState: SharedConversationState
  private disposers: (() => void)[] = []
  /** True while history is being loaded to find a quoted message. */
  private isSearching = false

  constructor(
    readonly group: GroupChat,
    { isGameRoom = false } = {},
  ) {
    this.uploads = AttachmentUploads.forGroup(group.imGroupId)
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
      sharedState.voiceAutoplay.activate(),
      this.tasks.debouncedRefresh.cancel,
      eventBus.on(AgoraMessageEvent, ({ message }) => incoming.appendMessage(message)),
      eventBus.on(MessageUpdated, ({ message }) => incoming.replaceMessage(message)),
      eventBus.on(MessageRecalled, ({ messages }) => {
        incoming.removeRecalled(messages)
        for (const { id } of messages) this.sender.clearQuoteOf(id)
      }),
      eventBus.on(ZorviInfoEvent, (event) => sharedState.members.handleAssistantChange(event)),
      retryOnReconnect(() => this.clearMissingCovers()),
      eventBus.onText((text) => {
        if (text === 'showCustomOverlay') sharedState.list.pause()
        if (text === 'hideCustomOverlay') sharedState.list.resume()
      }),
    ]
  }

  onClose(): void {
    for (const dispose of this.disposers) dispose()
    this.isSearching = false
  }

  handleReconnect(): void {
    this.sharedState.list.markLoadingAsStale()
    void this.history.retryIfUnreachable()
  }

  /** Newest first. */
  get messageList(): readonly GroupChatMessageModel[] {
    return this.sharedState.list.messages
  }

  /** The message that the next one will reply to. */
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
   * All images and videos, newest first. Read this in event handlers only, because a row that reads it while rendering
   * would re-render with every new message.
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

  /** Deletes a message that exists only on this device, such as a card that the user has answered. */
  async deleteLocalMessage(message: GroupChatMessageModel): Promise<void> {
    runInAction(() => this.sharedState.list.remove(message))
    await AgoraAboutUtils.removeLocalMessageWithId(message.imMessageId ?? '', this.group.imGroupId)
  }

  toggleMode(): void {
    runInAction(() => {
      this.isCompactMode = !this.isCompactMode
    })
  }

  /** Scrolls to a quoted message, and loads as much history as that takes. */
  async reIndexMessage(id: string): Promise<void> {
    const { list } = this.sharedState
    if (!list.find(id)) {
      const hideLoading = LoadingUtil.show()
      this.disposers.push(hideLoading)
      this.isSearching = true
      await this.history.retryIfUnreachable()
      while (this.isSearching && !list.find(id) && !this.history.noMoreHistory)
        await this.history.getHistoryMessage()
      hideLoading()
      // The conversation was closed.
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
    const setHighlighted = (isHighlighted: boolean) =>
      runInAction(() => {
        message.isHighlighted = isHighlighted
      })
    setHighlighted(true)
    setTimeout(setHighlighted, highlightDurationMs, false)
  }

  /** Forgets placeholders, so that covers which couldn't be loaded offline are requested again. */
  private clearMissingCovers(): void {
    const { coverUrlCache } = this
    runInAction(() => {
      for (const [id, cover] of coverUrlCache) {
        const isPlaceholder = !/^https?:/.test(cover)
        if (isPlaceholder) coverUrlCache.delete(id)
      }
    })
  }
}

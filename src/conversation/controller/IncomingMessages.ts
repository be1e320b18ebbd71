import { action, makeObservable, observable } from 'mobx'
import { eventBus } from '../../core/EventBus'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { GameCardMessageEvent } from '../../model/game/GameCardMessageEvent'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImMessage } from '../../platform/im/ImClient'
import { MessageLikeController } from '../reactions/MessageLikeController'
import type { MessageHistory } from './MessageHistory'
import { isTaskStartOrEnd, type RunningTasks } from './RunningTasks'
import type { SharedConversationState } from './SharedConversationState'

const taskLimitKeys = [
  'research_task_limit_reached',
  'slides_task_limit_reached',
  'design_task_limit_reached',
]
/** Time to read the message before credits are offered, in ms. */
const creditsPromptDelay = 1000
const creditLimitTypes = ['daily', 'monthly', 'credits']

/** True for the empty message that starts a streamed answer. The text follows as edits. */
const isEmptyStreamStart = ({ streaming_type, rawContent }: GroupChatMessageModel) =>
  streaming_type === 0 && rawContent === ''

/** Handles messages, edits and recalls that arrive while the conversation is open. */
export class IncomingMessages {
  /** Typing indicator: 0 hidden, 1 another player or a character is typing, 2 the user is waiting for a reply. */
  gameThinkingState: 0 | 1 | 2 = 0
  gameNpcName = ''
  /** Server time of the latest typing signal. */
  typingSince = 0

  constructor(
    private readonly conversation: SharedConversationState,
    private readonly history: MessageHistory,
    private readonly tasks: RunningTasks,
  ) {
    makeObservable(this, {
      gameThinkingState: observable,
      gameNpcName: observable,
      typingSince: observable,
      appendMessage: action,
      replaceMessage: action,
      removeRecalled: action,
    })
  }

  /**
   * Lists a new message. The echo of the user's own message only updates the one that is already listed, and loading
   * signals update the message that the assistant is working on.
   */
  appendMessage(item: ImMessage): void {
    const message = this.toModel(item)
    if (!message || isEmptyStreamStart(message)) return
    const { list, taskStatusTracker, voiceAutoplay } = this.conversation
    voiceAutoplay.handleMessage(message)
    if (message.sender_user?.id === assistantId && !message.isLoadingSignal) list.endStaleLoading()

    const unconfirmedMessage =
      this.conversation.isOwnMessage(message) && !message.isLoadingSignal
        ? list.findUnconfirmed(message)
        : undefined
    if (unconfirmedMessage) {
      unconfirmedMessage.updateFrom(message)
      if (message.sendStatus === 'success') list.confirmSent(unconfirmedMessage)
      else list.reposition(unconfirmedMessage)
      return
    }
    if (list.find(message.id) ?? list.find(message.imMessageId)) return
    if (isTaskStartOrEnd(message.assistant_action_type)) this.refreshTasks(message)
    if (message.isLoadingSignal) {
      list.setLoadingStatus(message)
      return
    }
    if (message.game_info) eventBus.fire(new GameCardMessageEvent(message.game_info, true))
    this.conversation.markLatestGameMessage(message)
    message.arrivedAt = performance.now()
    list.add(message)
    taskStatusTracker.track(message)
    if (!list.isPaused) this.handleTaskLimits(message)
  }

  /** Applies an edit, such as more text of a streamed answer, new reactions or a finished task. */
  replaceMessage(item: ImMessage): void {
    const message = this.toModel(item)
    if (!message) return
    const { list, taskStatusTracker } = this.conversation
    // Fired even if the card isn't loaded here, because a game can continue or end long after its card was sent.
    if (message.game_info) eventBus.fire(new GameCardMessageEvent(message.game_info, false))
    const foundByBackendId = list.find(message.id)
    const listed = foundByBackendId ?? list.find(message.imMessageId)
    if (!listed) {
      if (!this.history.deferEdit(item)) this.appendMessage(item)
      return
    }
    message.votes = MessageLikeController.instance.votesAfterEdit(listed, message.votes)
    listed.updateFrom(message)
    // The edit may be the first to bring the back end's id of the user's own message.
    if (message.id && !foundByBackendId) list.confirmSent(listed)
    taskStatusTracker.track(listed)
  }

  removeRecalled(items: readonly ImMessage[]): void {
    const { group, list } = this.conversation
    for (const { id, conversationId } of items) if (conversationId === group.imGroupId) list.recall(id)
  }

  private toModel(item: ImMessage): GroupChatMessageModel | undefined {
    const { group, list } = this.conversation
    if (item.conversationId !== group.imGroupId || list.isRecalled(item.id)) return undefined
    const message = parseMessage(item)
    if (!message) return undefined
    this.conversation.members.applySenderName(message)
    this.updateTypingState(message)
    return message
  }

  private updateTypingState(message: GroupChatMessageModel): void {
    const isOwn = this.conversation.isOwnMessage(message)
    const { imServerTime: time = 0 } = message
    if (message.loading) {
      this.typingSince = time
      this.gameNpcName = message.npc_name ?? 'Some one'
      this.gameThinkingState = isOwn ? 2 : 1
    } else if (!isOwn && !isEmptyStreamStart(message) && time > this.typingSince) {
      // Only a newer message from someone else hides the indicator. Older ones can arrive late, because the device
      // stores messages before announcing them.
      this.gameThinkingState = 0
    }
  }

  private refreshTasks({ group_id: groupId = '' }: GroupChatMessageModel): void {
    this.tasks.debouncedRefresh.schedule(groupId)
  }

  /** Reloads the tasks if the group has reached a limit, and offers to buy credits if the user's task lacked them. */
  private handleTaskLimits(message: GroupChatMessageModel): void {
    if (taskLimitKeys.includes(message.translation?.key ?? '')) this.refreshTasks(message)
    const { assistant_action_type: actionType, translation, executor_id: executorId } = message
    if (actionType !== GroupAssistantActionType.updateVip || executorId !== this.conversation.currentUserId)
      return
    if (!creditLimitTypes.includes(translation?.limit_type ?? '')) return
    setTimeout(
      () => eventBus.fire(new InsufficientCreditsEvent('work', translation?.estimated_credits)),
      creditsPromptDelay,
    )
  }
}

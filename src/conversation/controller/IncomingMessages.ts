import { action, makeObservable, observable } from 'mobx'
import { eventBus } from '../../core/EventBus'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { GameCardEvent } from '../../model/game/GameCardEvent'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImMessage } from '../../platform/im/ImClient'
import { MessageLikeController } from '../reactions/MessageLikeController'
import type { MessageHistory } from './MessageHistory'
import type { SharedConversationState } from './SharedConversationState'
import { isTaskChange, type TaskProgress } from './TaskProgress'

const taskLimitKeys = [
  'research_task_limit_reached',
  'slides_task_limit_reached',
  'design_task_limit_reached',
]
const creditLimitTypes = ['daily', 'monthly', 'credits']

/** An answer without words; its first ones come as an edit. */
const isEmptyStreamStart = ({ streaming_type, rawContent }: GroupChatMessageModel) =>
  streaming_type === 0 && rawContent === ''

/** What arrives while the conversation is open. */
export class IncomingMessages {
  /** Somebody is composing: 1 another player or a character, 2 the answer to the user. */
  gameThinkingState: 0 | 1 | 2 = 0
  gameNpcName = ''
  /** When that was told last, by the service's clock. */
  typingSince = 0

  constructor(
    private readonly conversation: SharedConversationState,
    private readonly history: MessageHistory,
    private readonly tasks: TaskProgress,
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

  appendMessage(item: ImMessage): void {
    const message = this.toModel(item)
    if (!message || isEmptyStreamStart(message)) return
    const { list, productTracker, gameVoices } = this.conversation
    gameVoices.handleMessage(message)
    if (message.sender_user?.id === assistantId && !message.isLoadingSignal) list.endStaleLoading()

    const own =
      this.conversation.isOwnMessage(message) && !message.isLoadingSignal
        ? list.findUnconfirmed(message)
        : undefined
    if (own) {
      own.updateFrom(message)
      if (message.sendStatus === 'success') list.confirmSent(own)
      else list.reposition(own)
      return
    }
    if (list.find(message.id) ?? list.find(message.imMessageId)) return
    if (isTaskChange(message.assistant_action_type)) this.refreshTasks(message)
    if (message.isLoadingSignal) {
      list.setLoadingStatus(message)
      return
    }
    if (message.game_info) eventBus.fire(new GameCardEvent(message.game_info, true))
    this.conversation.markLatestGameMessage(message)
    message.arrivedAt = performance.now()
    list.add(message)
    productTracker.track(message)
    if (!list.isPaused) this.promptForCredits(message)
  }

  /** An answer that grows, reactions, a task that is done: the message stays in its place. */
  replaceMessage(item: ImMessage): void {
    const message = this.toModel(item)
    if (!message) return
    const { list, productTracker } = this.conversation
    // A game goes on, and ends, however long ago its card was written.
    if (message.game_info) eventBus.fire(new GameCardEvent(message.game_info, false))
    const known = list.find(message.id)
    const listed = known ?? list.find(message.imMessageId)
    if (!listed) {
      if (!this.history.deferEdit(item)) this.appendMessage(item)
      return
    }
    message.votes = MessageLikeController.instance.votesAfterEdit(listed, message.votes)
    listed.updateFrom(message)
    // The back end may name an own message only now.
    if (message.id && !known) list.confirmSent(listed)
    productTracker.track(listed)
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
      // What the user says ends nothing, nor what was said before: the phone writes it down first, and tells it later.
      this.gameThinkingState = 0
    }
  }

  private refreshTasks({ group_id: groupId = '' }: GroupChatMessageModel): void {
    this.tasks.debouncedRefresh.ask(groupId)
  }

  /** Offers credits to the one whose task has come to nothing, once the message has been seen. */
  private promptForCredits(message: GroupChatMessageModel): void {
    if (taskLimitKeys.includes(message.translation?.key ?? '')) this.refreshTasks(message)
    const { assistant_action_type: kind, translation, executor_id: executorId } = message
    if (kind !== GroupAssistantActionType.updateVip || executorId !== this.conversation.currentUserId) return
    if (!creditLimitTypes.includes(translation?.limit_type ?? '')) return
    setTimeout(
      () => eventBus.fire(new InsufficientCreditsEvent('work', translation?.estimated_credits)),
      1000,
    )
  }
}

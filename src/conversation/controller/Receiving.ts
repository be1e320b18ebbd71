import { action, makeObservable, observable } from 'mobx'
import { eventBus } from '../../core/EventBus'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { GameCardEvent } from '../../model/game/GameCardEvent'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { readMessage } from '../../model/message/readMessage'
import type { ImMessage } from '../../platform/im/ImClient'
import { MessageLikeController } from '../reactions/MessageLikeController'
import type { ConversationParts } from './ConversationParts'
import type { History } from './History'
import { changesTasks, type TaskProgress } from './TaskProgress'

const taskLimits = ['research_task_limit_reached', 'slides_task_limit_reached', 'design_task_limit_reached']
const creditLimits = ['daily', 'monthly', 'credits']

/** An answer without words; its first ones come as an edit. */
const isYetToBegin = ({ streaming_type, rawContent }: GroupChatMessageModel) =>
  streaming_type === 0 && rawContent === ''

/** What arrives while the conversation is open. */
export class Receiving {
  /** Somebody is composing: 1 another player or a character, 2 the answer to the user. */
  gameThinkingState: 0 | 1 | 2 = 0
  gameNpcName = ''
  /** When that was told last, by the service's clock. */
  composingSince = 0

  constructor(
    private readonly conversation: ConversationParts,
    private readonly history: History,
    private readonly tasks: TaskProgress,
  ) {
    makeObservable(this, {
      gameThinkingState: observable,
      gameNpcName: observable,
      composingSince: observable,
      appendMessage: action,
      replaceMessage: action,
      removeRecalled: action,
    })
  }

  appendMessage(item: ImMessage): void {
    const message = this.read(item)
    if (!message || isYetToBegin(message)) return
    const { list, products, voices } = this.conversation
    voices.hear(message)
    if (message.sender_user?.id === assistantId && !message.isSign) list.endDoubted()

    const own = this.conversation.isOwn(message) && !message.isSign ? list.findOwn(message) : undefined
    if (own) {
      own.become(message)
      if (message.sendStatus === 'success') list.settle(own)
      else list.place(own)
      return
    }
    if (list.find(message.id) ?? list.find(message.imMessageId)) return
    if (changesTasks(message.assistant_action_type)) this.refreshTasks(message)
    if (message.isSign) {
      list.markLoading(message)
      return
    }
    if (message.game_info) eventBus.fire(new GameCardEvent(message.game_info, true))
    this.conversation.markLatest(message)
    message.arrivedAt = performance.now()
    list.add(message)
    products.take(message)
    if (!list.isPaused) this.showLimits(message)
  }

  /** An answer that grows, reactions, a task that is done: the message stays in its place. */
  replaceMessage(item: ImMessage): void {
    const message = this.read(item)
    if (!message) return
    const { list, products } = this.conversation
    // A game goes on, and ends, however long ago its card was written.
    if (message.game_info) eventBus.fire(new GameCardEvent(message.game_info, false))
    const known = list.find(message.id)
    const listed = known ?? list.find(message.imMessageId)
    if (!listed) {
      if (!this.history.defer(item)) this.appendMessage(item)
      return
    }
    message.votes = MessageLikeController.instance.votesAfterEdit(listed, message.votes)
    listed.become(message)
    // The back end may name an own message only now.
    if (message.id && !known) list.settle(listed)
    products.take(listed)
  }

  removeRecalled(items: readonly ImMessage[]): void {
    const { group, list } = this.conversation
    for (const { id, conversationId } of items) if (conversationId === group.imGroupId) list.recall(id)
  }

  private read(item: ImMessage): GroupChatMessageModel | undefined {
    const { group, list } = this.conversation
    if (item.conversationId !== group.imGroupId || list.isRecalled(item.id)) return undefined
    const message = readMessage(item)
    if (!message) return undefined
    this.conversation.members.name(message)
    this.showComposing(message)
    return message
  }

  private showComposing(message: GroupChatMessageModel): void {
    const isOwn = this.conversation.isOwn(message)
    const { imServerTime: time = 0 } = message
    if (message.loading) {
      this.composingSince = time
      this.gameNpcName = message.npc_name ?? 'Some one'
      this.gameThinkingState = isOwn ? 2 : 1
    } else if (!isOwn && !isYetToBegin(message) && time > this.composingSince) {
      // What the user says ends nothing, nor what was said before: the phone writes it down first, and tells it later.
      this.gameThinkingState = 0
    }
  }

  private refreshTasks({ group_id: groupId = '' }: GroupChatMessageModel): void {
    this.tasks.changed.ask(groupId)
  }

  /** Offers credits to the one whose task has come to nothing, once the message has been seen. */
  private showLimits(message: GroupChatMessageModel): void {
    if (taskLimits.includes(message.translation?.key ?? '')) this.refreshTasks(message)
    const { assistant_action_type: kind, translation, executor_id: executorId } = message
    if (kind !== GroupAssistantActionType.updateVip || executorId !== this.conversation.currentUserId) return
    if (!creditLimits.includes(translation?.limit_type ?? '')) return
    setTimeout(
      () => eventBus.fire(new InsufficientCreditsEvent('work', translation?.estimated_credits)),
      1000,
    )
  }
}

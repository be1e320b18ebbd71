import { action, makeObservable } from 'mobx'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { parseProduct } from '../../model/product/GroupCreateMessageModel'

/**
 * What takes the assistant a while is told by two messages, one at its beginning and one at its end. Brings them
 * together, in whatever order they are read, so that the first knows how it ended.
 */
export class ProductTracker {
  private readonly startMessages = new Map<string, GroupChatMessageModel>()
  private readonly endMessages = new Map<string, GroupChatMessageModel>()

  constructor() {
    makeObservable<this, 'trackStart' | 'applyResult'>(this, { trackStart: action, applyResult: action })
  }

  /** Takes any message, also one that it has seen before. */
  track(message: GroupChatMessageModel): void {
    const { assistant_action_type: action, id, payload, task_id: taskId } = message
    if (action === GroupAssistantActionType.generateThingStart) this.trackStart(id, message)
    else if (action === GroupAssistantActionType.templateStart) this.trackStart(taskId, message)
    else if (action === GroupAssistantActionType.templateEnd) this.trackEnd(taskId, message)
    else if (isProductEnd(message)) this.trackEnd(payload?.start_message_id, message)
  }

  private trackStart(id: string | undefined, message: GroupChatMessageModel): void {
    if (message.productStatus !== 'none') return
    message.productStatus = 'start'
    if (!id) return
    this.startMessages.set(id, message)
    const end = this.endMessages.get(id)
    if (end) this.applyResult(message, end)
  }

  private trackEnd(id: string | undefined, message: GroupChatMessageModel): void {
    if (!id) return
    this.endMessages.set(id, message)
    const beginning = this.startMessages.get(id)
    if (beginning) this.applyResult(beginning, message)
  }

  private applyResult(beginning: GroupChatMessageModel, end: GroupChatMessageModel): void {
    const hasFailed = end.assistant_action_type === GroupAssistantActionType.generateThingError
    beginning.productStatus = hasFailed ? 'error' : 'end'
    if (!hasFailed) beginning.time = end.time
  }
}

function isProductEnd({ assistant_action_type: action, rawContent }: GroupChatMessageModel): boolean {
  if (action === GroupAssistantActionType.generateThingEnd)
    return parseProduct(rawContent ?? '{}') !== undefined
  return (
    action === GroupAssistantActionType.generateThingError || action === GroupAssistantActionType.updateVip
  )
}

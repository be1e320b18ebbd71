import { action, makeObservable } from 'mobx'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { productIn } from '../../model/product/GroupCreateMessageModel'

/**
 * What takes the assistant a while is told by two messages, one at its beginning and one at its end. Brings them
 * together, in whatever order they are read, so that the first knows how it ended.
 */
export class ProductTracker {
  private readonly beginnings = new Map<string, GroupChatMessageModel>()
  private readonly ends = new Map<string, GroupChatMessageModel>()

  constructor() {
    makeObservable<this, 'begin' | 'close'>(this, { begin: action, close: action })
  }

  /** Takes any message, also one that it has seen before. */
  take(message: GroupChatMessageModel): void {
    const { assistant_action_type: action, id, payload, task_id: taskId } = message
    if (action === GroupAssistantActionType.generateThingStart) this.begin(id, message)
    else if (action === GroupAssistantActionType.templateStart) this.begin(taskId, message)
    else if (action === GroupAssistantActionType.templateEnd) this.end(taskId, message)
    else if (endsProduct(message)) this.end(payload?.start_message_id, message)
  }

  private begin(id: string | undefined, message: GroupChatMessageModel): void {
    if (message.productStatus !== 'none') return
    message.productStatus = 'start'
    if (!id) return
    this.beginnings.set(id, message)
    const end = this.ends.get(id)
    if (end) this.close(message, end)
  }

  private end(id: string | undefined, message: GroupChatMessageModel): void {
    if (!id) return
    this.ends.set(id, message)
    const beginning = this.beginnings.get(id)
    if (beginning) this.close(beginning, message)
  }

  private close(beginning: GroupChatMessageModel, end: GroupChatMessageModel): void {
    const hasFailed = end.assistant_action_type === GroupAssistantActionType.generateThingError
    beginning.productStatus = hasFailed ? 'error' : 'end'
    if (!hasFailed) beginning.time = end.time
  }
}

function endsProduct({ assistant_action_type: action, rawContent }: GroupChatMessageModel): boolean {
  if (action === GroupAssistantActionType.generateThingEnd) return productIn(rawContent ?? '{}') !== undefined
  return (
    action === GroupAssistantActionType.generateThingError || action === GroupAssistantActionType.updateVip
  )
}

import { action, makeObservable } from 'mobx'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { parseProduct } from '../../model/product/GroupCreateMessageModel'

/**
 * Links the messages that announce the start and the end of the assistant's longer tasks, so that the first one shows
 * how the task ended. Works in whatever order the messages are loaded.
 */
export class TaskStatusTracker {
  private readonly startMessages = new Map<string, GroupChatMessageModel>()
  private readonly endMessages = new Map<string, GroupChatMessageModel>()

  constructor() {
    makeObservable<this, 'trackStart' | 'applyResult'>(this, { trackStart: action, applyResult: action })
  }

  /** Call with every message. Tracking the same one again does no harm. */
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
    const start = this.startMessages.get(id)
    if (start) this.applyResult(start, message)
  }

  private applyResult(start: GroupChatMessageModel, end: GroupChatMessageModel): void {
    const hasFailed = end.assistant_action_type === GroupAssistantActionType.generateThingError
    start.productStatus = hasFailed ? 'error' : 'end'
    if (!hasFailed) start.time = end.time
  }
}

/** True if a report, slides, an image or a video is done, has failed, or needs more credits. */
function isProductEnd({ assistant_action_type: action, rawContent }: GroupChatMessageModel): boolean {
  if (action === GroupAssistantActionType.generateThingEnd)
    return parseProduct(rawContent ?? '{}') !== undefined
  return (
    action === GroupAssistantActionType.generateThingError || action === GroupAssistantActionType.updateVip
  )
}

import { reaction } from 'mobx'
import { eventBus } from '../core/EventBus'
import { AgoraMessageEvent } from '../core/events/AgoraMessageEvent'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { AgoraLogic } from '../im/AgoraLogic'
import type { GroupChat } from '../model/group/GroupChat'
import { appLifecycle } from '../platform/lifecycle/appLifecycle'
import { pushService } from '../platform/notifications/pushService'

/**
 * Time in ms before a conversation counts as seen. A tap on another conversation's notification may show this one only
 * in passing.
 */
const markReadDelay = 500
/** Delay in ms, so that messages arriving together are marked as read in one go. */
const markReadDebounceMs = 100

/**
 * Marks the group's messages as read while its conversation is visible, that is, not covered by another page and with
 * the app in the foreground. Returns an unsubscribe function.
 */
export function markReadWhileVisible(group: GroupChat): () => void {
  const { imGroupId } = group
  // Opening a conversation counts as reading it, even if the user leaves before the delay is over.
  let isMarkedRead = group.isVisible
  let timer: ReturnType<typeof setTimeout> | undefined
  const callAgora = (method: 'markStoredRead' | 'refreshUnread') => {
    const request = locator.maybeFind(AgoraLogic)?.[method](imGroupId)
    request?.catch((error) =>
      inAppLogUtil.logError(`agora: Failed to mark the conversation as read: ${error}`),
    )
  }
  const markReadAfter = (delay: number) => {
    if (timer) return
    const scheduled = setTimeout(async () => {
      // Opening a tapped notification may take longer than the delay on a phone that is just waking up.
      await pushService.tapHandled.catch(() => {})
      // The conversation was hidden in the meantime.
      if (timer !== scheduled) return
      timer = undefined
      isMarkedRead = true
      callAgora('markStoredRead')
    }, delay)
    timer = scheduled
  }
  const handleHidden = () => {
    clearTimeout(timer)
    timer = undefined
    if (isMarkedRead) callAgora('refreshUnread')
    isMarkedRead = false
  }
  const handleVisibilityChange = () => (group.isVisible ? markReadAfter(markReadDelay) : handleHidden())
  const disposers = [
    reaction(() => navigator.page, handleVisibilityChange),
    appLifecycle.observe(handleVisibilityChange),
    eventBus.on(AgoraMessageEvent, ({ message }) => {
      if (message.conversationId === imGroupId && group.isVisible) markReadAfter(markReadDebounceMs)
    }),
  ]
  return () => {
    for (const dispose of disposers) dispose()
    handleHidden()
  }
}

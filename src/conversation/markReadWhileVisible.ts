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

/** In milliseconds. Whoever comes back by the notification of another conversation only passes by this one. */
const markReadDelay = 500
/** In milliseconds: once for all that come together. */
const markReadDebounceMs = 100

/**
 * Marks the group's conversation as read for as long as the user looks at it. What comes while another page lies over it,
 * or while the app is away, stays unread until then. Returns the end of it.
 */
export function markReadWhileVisible(group: GroupChat): () => void {
  const { imGroupId } = group
  // Whoever opens it means to read it.
  let isSeen = group.isVisible
  let timer: ReturnType<typeof setTimeout> | undefined
  const mark = (how: 'setSeen' | 'refreshUnread') => {
    const marked = locator.maybeFind(AgoraLogic)?.[how](imGroupId)
    marked?.catch((error) =>
      inAppLogUtil.logError(`agora: The conversation can't be marked as read: ${error}`),
    )
  }
  const readAfter = (delay: number) => {
    if (timer) return
    const own = setTimeout(async () => {
      // A phone that wakes up may take longer to lead on.
      await pushService.tapHandled.catch(() => {})
      if (timer !== own) return
      timer = undefined
      isSeen = true
      mark('setSeen')
    }, delay)
    timer = own
  }
  const leave = () => {
    clearTimeout(timer)
    timer = undefined
    if (isSeen) mark('refreshUnread')
    isSeen = false
  }
  const update = () => (group.isVisible ? readAfter(markReadDelay) : leave())
  const endings = [
    reaction(() => navigator.page, update),
    appLifecycle.observe(update),
    eventBus.on(AgoraMessageEvent, ({ message }) => {
      if (message.conversationId === imGroupId && group.isVisible) readAfter(markReadDebounceMs)
    }),
  ]
  return () => {
    for (const end of endings) end()
    leave()
  }
}

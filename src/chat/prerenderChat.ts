import type { PointerEvent } from 'react'
import type { AgoraLogic } from '../im/AgoraLogic'
import type { GroupChat } from '../model/group/GroupChat'
import { chatPage } from '../routes/pages'
import { whenIdleAndNotScrolling } from '../ui/screen/whenIdleAndNotScrolling'

/*
 * Makes a chat show its newest messages the moment its row is tapped:
 *
 * 1. When the app is idle after startup, `warmUpChatPageWhenIdle` renders a chat off-screen, which makes the browser
 *    compile the code. On a phone's CPU, this saves about 240 ms of the first opening.
 * 2. On touchstart, `prerenderChat` prefetches enough messages to fill the screen, then prerenders the page, which saves
 *    about 50 ms every time. `ChatScreenModel.showPrefetchedMessages` lists them there. The page has no other side
 *    effects yet.
 * 3. When the finger is lifted, the row opens the page as usual. The navigator reuses the prerendered one, where
 *    `useIsPrerendering` becomes false: `ChatScreenModel.open` subscribes to updates, and `MessageHistory` loads the
 *    first page of messages and removes prefetched ones that are outdated. If the user scrolled instead, the
 *    prerendered page is discarded as soon as the app is idle.
 * 4. Once the page is closed, nothing of it is kept.
 */

/** In ms. Quick swipes are over by then. After a slower one, the prerendered page is discarded. */
const prerenderDelay = 24

/**
 * Preloads the chat page's code, then renders the latest messages of these groups off-screen: the browser compiles most
 * of the code only when it runs. Returns a cancel function.
 */
export function warmUpChatPageWhenIdle(groups: () => readonly GroupChat[]): () => void {
  return whenIdleAndNotScrolling(async () => {
    chatPage.preload()
    try {
      const { warmUpChatPage } = await import('./warmUpChatPage')
      await warmUpChatPage(groups().flatMap(({ isGame, lastMessage }) => (isGame ? [] : (lastMessage ?? []))))
    } catch {
      // The code may fail to load while offline. Opening a chat retries that.
    }
  })
}

/** Prerenders a chat while the finger is on its row. Call this on `pointerdown`. */
export function prerenderChat(
  agora: AgoraLogic,
  group: GroupChat,
  { pointerType, timeStamp }: PointerEvent,
): void {
  if (!group.imGroupId || group.isGame || pointerType !== 'touch') return
  let isPrefetched = false
  void agora.prefetchMessages(group.imGroupId).then(() => {
    isPrefetched = true
  })
  let discard = () => {}
  // Polls with animation frames, because the browser delays timers until it knows whether the touch is a scroll.
  const prerenderWhenReady = (now: number) => {
    if (now - timeStamp < prerenderDelay || !isPrefetched) frame = requestAnimationFrame(prerenderWhenReady)
    else discard = chatPage.prerender({ group })
  }
  let frame = requestAnimationFrame(prerenderWhenReady)
  const listeners = new AbortController()
  const handlePointerEnd = () => {
    listeners.abort()
    cancelAnimationFrame(frame)
    // Discarding the page takes time, so wait until the app is idle. A page that was opened in the meantime stays.
    whenIdleAndNotScrolling(() => discard())
  }
  for (const eventName of ['pointerup', 'pointercancel']) {
    addEventListener(eventName, handlePointerEnd, { capture: true, signal: listeners.signal })
  }
}

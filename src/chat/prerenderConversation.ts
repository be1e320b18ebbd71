import type { PointerEvent } from 'react'
import type { AgoraLogic } from '../im/AgoraLogic'
import type { GroupChat } from '../model/group/GroupChat'
import { groupChatMessagePage } from '../routes/pages'
import { whenIdleAndNotScrolling } from '../ui/screen/whenIdleAndNotScrolling'

/*
 * Whoever taps a group sees its newest messages at once. The way there, in order:
 *
 * 1. The app has started and the phone rests: `prepareFirstConversation`.
 * 2. A finger lies on a group's row: `prepareConversation` has as many messages read as fill the screen, and then the
 *    page drawn beside it. `ConversationScreen.prepare` takes them from `AgoraLogic` and lists them there;
 *    nothing else comes of it yet.
 * 3. The finger is lifted: the row opens the page as always. The navigator takes the one that is drawn, and `useIsOpen`
 *    tells it so: `ConversationScreen.open` follows the group from here on. `History` reads the first page of messages,
 *    and takes away what is no longer as it was listed.
 *    Or the finger has scrolled: the drawing is put away when the phone rests.
 * 4. The page is closed, and nothing of it is kept.
 */

/** A quick swipe is over by then, in milliseconds; what a slower one has had drawn is put away. */
const prerenderDelay = 24

/**
 * Fetches the code, and draws a conversation of what was said last in these groups where nobody sees it: the browser
 * compiles most of the code only then. Returns the way to stop waiting for a moment of rest.
 */
export function warmUpWhenIdle(groups: () => readonly GroupChat[]): () => void {
  return whenIdleAndNotScrolling(async () => {
    groupChatMessagePage.preload()
    try {
      const { warmUpConversation } = await import('./rehearse')
      await warmUpConversation(
        groups().flatMap(({ isGame, lastMessage }) => (isGame ? [] : (lastMessage ?? []))),
      )
    } catch {
      // Without a network the code may be missing; the first opening asks for it again.
    }
  })
}

export function prerenderConversation(
  agora: AgoraLogic,
  group: GroupChat,
  { pointerType, timeStamp }: PointerEvent,
): void {
  if (!group.imGroupId || group.isGame || pointerType !== 'touch') return
  let isRead = false
  void agora.prefetchMessages(group.imGroupId).then(() => {
    isRead = true
  })
  let putAway = () => {}
  // The browser holds timers back while it waits for what the finger does.
  const wait = (now: number) => {
    if (now - timeStamp < prerenderDelay || !isRead) frame = requestAnimationFrame(wait)
    else putAway = groupChatMessagePage.prerender({ group })
  }
  let frame = requestAnimationFrame(wait)
  const ends = new AbortController()
  const lifted = () => {
    ends.abort()
    cancelAnimationFrame(frame)
    // That takes time, too.
    whenIdleAndNotScrolling(() => putAway())
  }
  for (const end of ['pointerup', 'pointercancel']) {
    addEventListener(end, lifted, { capture: true, signal: ends.signal })
  }
}

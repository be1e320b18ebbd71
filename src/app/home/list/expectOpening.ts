import type { PointerEvent } from 'react'
import type { AgoraLogic } from '../../../im/AgoraLogic'
import type { GroupChat } from '../../../model/group/GroupChat'
import { groupChatMessagePage } from '../../../routes/pages'
import { whenAtRest } from '../../../ui/widgets/whenAtRest'

/** A finger that scrolls hardly ever lies still for so long. */
const pause = 24

/** A finger lies on a group's row: by the time that it is lifted, much of the conversation is drawn. */
export function expectOpening(agora: AgoraLogic, group: GroupChat, { pointerType }: PointerEvent): void {
  if (!group.imGroupId) return
  void agora.readAhead(group.imGroupId)
  if (group.isGame || pointerType !== 'touch') return
  const start = performance.now()
  let forget = () => {}
  // The browser holds timers back while it waits for what the finger does.
  const wait = (now: number) => {
    if (now - start < pause) frame = requestAnimationFrame(wait)
    else forget = groupChatMessagePage.expect({ group })
  }
  let frame = requestAnimationFrame(wait)
  const ends = new AbortController()
  const lifted = () => {
    ends.abort()
    cancelAnimationFrame(frame)
    // What is drawn costs time to take away, too.
    whenAtRest(() => forget())
  }
  for (const end of ['pointerup', 'pointercancel']) {
    addEventListener(end, lifted, { capture: true, signal: ends.signal })
  }
}

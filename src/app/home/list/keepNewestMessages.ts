import { compareShallow, reaction } from 'mobx'
import { navigator } from '../../../core/navigator/Navigator'
import type { AgoraLogic } from '../../../im/AgoraLogic'
import { readFields } from '../../../model/message/readMessage'
import { NetImagePreload } from '../../../ui/media/download/NetImagePreload'
import { whenAtRest } from '../../../ui/widgets/whenAtRest'

/** About as many as are in sight. */
const count = 8
const screenful = 12

/**
 * While the list is in sight and the phone has nothing else to do, reads what was said last in its first groups, and
 * who has said it: opening one then waits for no database and no picture. Returns the way to stop.
 */
export function keepNewestMessages(agora: AgoraLogic): () => void {
  let stopWaiting = () => {}
  const first = () => (navigator.stack.length === 1 ? agora.firstGroups.slice(0, count) : [])
  const read = async () => {
    for (const imGroupId of first()) {
      const messages = await agora.readAhead(imGroupId)
      const senders = messages.slice(0, screenful).map((message) => readFields(message)?.sender_user)
      await NetImagePreload.keepReady(new Set(senders.flatMap((sender) => sender?.avatar_url || [])))
    }
  }
  const stop = reaction(
    () => first().map((imGroupId) => agora.groupOf(imGroupId).lastMessage),
    () => {
      stopWaiting()
      stopWaiting = whenAtRest(() => void read())
    },
    { fireImmediately: true, equals: compareShallow },
  )
  return () => {
    stop()
    stopWaiting()
  }
}

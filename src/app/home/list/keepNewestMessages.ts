import { compareShallow, reaction } from 'mobx'
import { navigator } from '../../../core/navigator/Navigator'
import type { AgoraLogic } from '../../../im/AgoraLogic'
import { whenAtRest } from '../../../ui/widgets/whenAtRest'

/** About as many as are in sight. */
const count = 8

/**
 * While the list is in sight and the phone has nothing else to do, reads what was said last in its first groups: opening
 * one then waits for no database. Returns the way to stop.
 */
export function keepNewestMessages(agora: AgoraLogic): () => void {
  let stopWaiting = () => {}
  const first = () => (navigator.stack.length === 1 ? agora.firstGroups.slice(0, count) : [])
  const read = async () => {
    for (const imGroupId of first()) await agora.readAhead(imGroupId)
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

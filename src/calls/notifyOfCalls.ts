import { reaction } from 'mobx'
import { S } from '../l10n/S'
import { appLifecycle } from '../platform/lifecycle/appLifecycle'
import {
  removeSystemNotification,
  type SystemNotification,
  showSystemNotification,
} from '../platform/notifications/systemNotification'
import type { RtcLogic } from './RtcLogic'

const kind = 'call'

/** While the app is out of sight, the phone itself tells that somebody calls, or that a call goes on. */
export function notifyOfCalls(calls: RtcLogic): () => void {
  const notification = (): SystemNotification | undefined => {
    const { call, invitation, inCall } = calls
    if (invitation) {
      const { group, inviter } = invitation.call.origin
      return {
        kind,
        title: group.name,
        text: S.current.xxxInvitesYouToJoinTheXyzGroupCall(inviter!.name, group.name),
      }
    }
    return inCall ? { kind, title: call!.origin.group.name, text: S.current.inAVoiceCall } : undefined
  }
  const update = () => {
    const wanted = appLifecycle.state === 'paused' ? notification() : undefined
    void (wanted ? showSystemNotification(wanted) : removeSystemNotification(kind))
  }
  const stopObserving = appLifecycle.observe(update)
  const stopFollowing = reaction(() => [calls.inCall, calls.invitation], update)
  return () => {
    stopObserving()
    stopFollowing()
    void removeSystemNotification(kind)
  }
}

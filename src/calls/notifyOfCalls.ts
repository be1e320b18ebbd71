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
/** Held by each window that tells of a call. One that is killed lets go of it. */
const lock = 'zorvi-call-notification'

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
  let letGo = () => {}
  let isFree: Promise<unknown> = Promise.resolve()
  const tell = async (wanted?: SystemNotification) => {
    letGo()
    if (wanted) {
      const isOver = new Promise<void>((resolve) => {
        letGo = resolve
      })
      isFree = navigator.locks.request(lock, { mode: 'shared' }, () => isOver)
      return showSystemNotification(wanted)
    }
    await isFree
    const remove = (isNobodys: unknown) => (isNobodys ? removeSystemNotification(kind) : undefined)
    await navigator.locks?.request(lock, { ifAvailable: true }, remove)
  }
  const update = () => void tell(appLifecycle.state === 'paused' ? notification() : undefined)
  const stopObserving = appLifecycle.observe(update)
  const stopFollowing = reaction(() => [calls.inCall, calls.invitation], update)
  return () => {
    stopObserving()
    stopFollowing()
    void tell()
  }
}

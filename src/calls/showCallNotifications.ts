import { reaction } from 'mobx'
import { S } from '../l10n/S'
import { appLifecycle } from '../platform/lifecycle/appLifecycle'
import {
  removeSystemNotification,
  type SystemNotification,
  showSystemNotification,
} from '../platform/notifications/systemNotification'
import type { RtcLogic } from './RtcLogic'

const notificationKind = 'call'
/** Held by each window that tells of a call. One that is killed lets go of it. */
const notificationLockName = 'zorvi-call-notification'

/** While the app is out of sight, the phone itself tells that somebody calls, or that a call goes on. */
export function showCallNotifications(calls: RtcLogic): () => void {
  const notification = (): SystemNotification | undefined => {
    const { call, incomingCall, inCall } = calls
    if (incomingCall) {
      const { group, inviter } = incomingCall.call.origin
      return {
        kind: notificationKind,
        title: group.name,
        text: S.current.xxxInvitesYouToJoinTheXyzGroupCall(inviter!.name, group.name),
      }
    }
    return inCall
      ? { kind: notificationKind, title: call!.origin.group.name, text: S.current.inAVoiceCall }
      : undefined
  }
  let letGo = () => {}
  let isFree: Promise<unknown> = Promise.resolve()
  const tell = async (wanted?: SystemNotification) => {
    letGo()
    if (wanted) {
      const isOver = new Promise<void>((resolve) => {
        letGo = resolve
      })
      isFree = navigator.locks.request(notificationLockName, { mode: 'shared' }, () => isOver)
      return showSystemNotification(wanted)
    }
    await isFree
    const remove = (isNobodys: unknown) =>
      isNobodys ? removeSystemNotification(notificationKind) : undefined
    await navigator.locks?.request(notificationLockName, { ifAvailable: true }, remove)
  }
  const update = () => void tell(appLifecycle.state === 'paused' ? notification() : undefined)
  const stopObserving = appLifecycle.observe(update)
  const stopFollowing = reaction(() => [calls.inCall, calls.incomingCall], update)
  return () => {
    stopObserving()
    stopFollowing()
    void tell()
  }
}

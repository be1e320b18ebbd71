import { reaction } from 'mobx'
import { S } from '../l10n/S'
import { appLifecycle } from '../platform/lifecycle/appLifecycle'
import {
  removeSystemNotifications,
  type SystemNotification,
  showSystemNotification,
} from '../platform/notifications/systemNotification'
import type { RtcLogic } from './RtcLogic'

const notificationKind = 'call'
/** Web Lock held by each window that shows a call notification. Released automatically if the window is killed. */
const notificationLockName = 'zorvi-call-notification'

/** Shows a system notification for an incoming or active call while the app is in the background. */
export function showCallNotifications(calls: RtcLogic): () => void {
  const createNotification = (): SystemNotification | undefined => {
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
  let releaseLock = () => {}
  let lockReleased: Promise<unknown> = Promise.resolve()
  const setNotification = async (notification?: SystemNotification) => {
    releaseLock()
    if (notification) {
      // Hold the lock until the notification changes or ends.
      const notificationEnded = new Promise<void>((resolve) => {
        releaseLock = resolve
      })
      lockReleased = navigator.locks.request(
        notificationLockName,
        { mode: 'shared' },
        () => notificationEnded,
      )
      return showSystemNotification(notification)
    }
    await lockReleased
    // The lock is only available if no other window shows the notification.
    const removeIfLocked = (lock: unknown) => (lock ? removeSystemNotifications(notificationKind) : undefined)
    await navigator.locks?.request(notificationLockName, { ifAvailable: true }, removeIfLocked)
  }
  const update = () =>
    void setNotification(appLifecycle.state === 'paused' ? createNotification() : undefined)
  const stopObserving = appLifecycle.observe(update)
  const stopReacting = reaction(() => [calls.inCall, calls.incomingCall], update)
  return () => {
    stopObserving()
    stopReacting()
    void setNotification()
  }
}

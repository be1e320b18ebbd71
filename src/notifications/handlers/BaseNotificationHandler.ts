import { parseJsonObject } from '../../core/json/Codec'
import { navigator } from '../../core/navigator/Navigator'
import type { PushMessage } from '../../platform/notifications/PushMessage'

/** Handles a type of push message. By default, it's shown as a notification, and tapping that just opens the app. */
export class BaseNotificationHandler {
  /** The user has tapped the notification. */
  handleNotificationClick(_message: PushMessage): unknown {
    return undefined
  }

  /** The message has arrived while the app is open. Returns false if no notification is needed. */
  handleNotificationReceived(_message: PushMessage): boolean {
    return true
  }
}

/** The back end's data about the message, in addition to the visible texts. */
export const parsePushData = ({ data }: PushMessage): Record<string, unknown> | undefined =>
  parseJsonObject(data.bundle)

/** True if the user is already on this page, even if a dialog or sheet covers it. */
export const isCurrentPage = ({ name }: { name: string }): boolean => navigator.page?.name === name

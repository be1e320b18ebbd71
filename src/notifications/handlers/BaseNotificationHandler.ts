import { parseJsonObject } from '../../core/json/Codec'
import { navigator } from '../../core/navigator/Navigator'
import type { PushMessage } from '../../platform/notifications/PushMessage'

/** What one kind of pushed message does in the app; at the least it is shown, and a tap on it brings the app back. */
export class BaseNotificationHandler {
  /** Its notification was tapped. */
  handleNotificationClick(_message: PushMessage): unknown {
    return undefined
  }

  /** It has come while the app is open. False when the user needn't be told. */
  handleNotificationReceived(_message: PushMessage): boolean {
    return true
  }
}

/** What the back end says about it, beside the texts that are shown. */
export const readBundle = ({ data }: PushMessage): Record<string, unknown> | undefined =>
  parseJsonObject(data.bundle)

/** Whether the user is on this page already, be it under a dialog or a sheet. */
export const isPageOpen = ({ name }: { name: string }): boolean => navigator.page?.name === name

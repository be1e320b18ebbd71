/** Sent by the back end to show a notification, even while the app is closed. */
export interface PushMessage {
  /** Unique. */
  messageId: string
  /** `type` selects the handler, which knows the other entries. */
  data: Record<string, string>
  notification?: {
    title?: string
    body?: string
    android?: { imageUrl?: string }
  }
}

/**
 * Push token of devices without a push service, because the browser has none or can't reach it. Their messages come
 * over the connection to the messaging service, as long as the app is open in some tab.
 */
export const fallbackPushToken = 'messaging'

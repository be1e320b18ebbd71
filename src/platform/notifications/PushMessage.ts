/** What the back end has a phone show, also while the app is closed. */
export interface PushMessage {
  /** One for each message. */
  messageId: string
  /** `type` tells which handler knows the other entries. */
  data: Record<string, string>
  notification?: {
    title?: string
    body?: string
    android?: { imageUrl?: string }
  }
}

/**
 * The token of a phone that no relay can reach, as where the browser has none: its messages come over the connection to
 * the messaging service, for as long as the app is open somewhere.
 */
export const messagingPushToken = 'messaging'

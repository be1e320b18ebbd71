import { isWebKitUserAgent } from '../device/isWebKitUserAgent'
import { closeNotification } from './closeNotification'
import type { PushMessage } from './PushMessage'
import { withNotificationLock } from './withNotificationLock'

/** `GroupType.game`, as text. */
const gameGroupType = '10'
/** Icon in the phone's status bar. */
const badge = '/icons/badge-96.png'

/** Stored with each notification, as its `data`. */
interface Shown {
  message: PushMessage
  /** Ids of the messages that the notification counts. */
  ids: string[]
  /** When the notification was shown. */
  at: number
}

/**
 * Shows the notification of a push message, from the app or from its service worker. Each conversation has one, with
 * the newest message and the number of messages. A message that is pushed again updates it silently; if its text
 * differs, the message was recalled and no longer counts. If the user is looking at the app, earlier messages don't
 * count, because they may have been read.
 */
export const showPushMessage = (
  registration: ServiceWorkerRegistration,
  message: PushMessage,
  isAppVisible = false,
): Promise<void> =>
  withNotificationLock(async () => {
    const { messageId, notification } = message
    if (!notification) return
    const previous = await findShown(registration, messageTag(message))
    const previousIds = isAppVisible ? [] : (previous?.ids ?? [])
    const isRepeated = previous?.message.messageId === messageId
    const isRecalled = isRepeated && previous.message.notification?.body !== notification.body
    const countedIds = isRepeated ? previousIds : [...withoutId(previousIds, messageId), messageId]
    await showNotification(
      registration,
      { message, ids: isRecalled ? withoutId(previousIds, messageId) : countedIds },
      !isRepeated,
    )
  })

/** Stops counting a recalled message in its conversation's notification, and shows `text`, if given, in its place. */
export const removeRecalledFromNotification = (
  registration: ServiceWorkerRegistration,
  imGroupId: string,
  messageId: string,
  text: string | undefined,
): Promise<void> =>
  withNotificationLock(async () => {
    const shown = await findShown(registration, conversationNotificationTag(imGroupId))
    if (!shown) return
    const { message, ids } = shown
    const updatedMessage = text && {
      ...message,
      data: { ...message.data, image: '', imageUrl: '', sender_name: '' },
      notification: { title: message.notification?.title, body: text },
    }
    await showNotification(
      registration,
      { message: updatedMessage || message, ids: withoutId(ids, messageId) },
      false,
    )
  })

const withoutId = (ids: readonly string[], id: string) => ids.filter((other) => other !== id)

async function findShown(registration: ServiceWorkerRegistration, tag: string): Promise<Shown | undefined> {
  const shown = (await registration.getNotifications({ tag })).map(({ data }): Shown => data)
  return shown.sort((one, other) => other.at - one.at)[0]
}

/** Only logs a warning if notifications aren't allowed. */
async function showNotification(
  registration: ServiceWorkerRegistration,
  { message, ids }: Omit<Shown, 'at'>,
  isNew: boolean,
): Promise<void> {
  const { data, notification } = message
  const { title = 'Zorvi', body = '' } = notification ?? {}
  const image = data.image || data.imageUrl || notification?.android?.imageUrl
  const isFromCharacter = data.group_type === gameGroupType && data.sender_name
  const tag = messageTag(message)
  const shown: Shown = { message, ids, at: Date.now() }
  try {
    // Safari doesn't replace notifications that have the same tag, so close the old ones below.
    const previous = isWebKitUserAgent(navigator.userAgent)
      ? await registration.getNotifications({ tag })
      : []
    await registration.showNotification(ids.length > 1 ? `${title} (${ids.length})` : title, {
      body: isFromCharacter ? `${data.sender_name}: ${body}` : body,
      tag,
      renotify: isNew,
      icon: data.avatar || image || '/icons/icon-192.png',
      badge,
      ...(image && { image }),
      data: shown,
    } as NotificationOptions)
    for (const notification of previous) closeNotification(notification)
  } catch (error) {
    console.warn('The notification could not be shown:', error)
  }
}

/** Undefined for notifications that don't come from a push message. */
export const pushMessageOf = ({ data }: Notification): PushMessage | undefined =>
  (data as Shown | undefined)?.message

export const conversationNotificationTag = (imGroupId: string) => `conversation ${imGroupId}`

function messageTag({ data, messageId }: PushMessage): string {
  try {
    const { groupId } = JSON.parse(data.type === 'tazuri' ? (data.bundle ?? '') : '')
    if (groupId) return conversationNotificationTag(String(groupId))
  } catch {
    // A push message that isn't about a conversation gets its own notification.
  }
  return messageId
}

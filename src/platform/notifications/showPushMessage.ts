import { isSafari } from '../device/isSafari'
import { closeNotification } from './closeNotification'
import type { PushMessage } from './PushMessage'
import { withNotificationLock } from './withNotificationLock'

/** The app's sign, at the top of the phone's screen. */
const badge = '/icons/badge-96.png'

interface Shown {
  message: PushMessage
  /** Of the messages that it counts. */
  ids: string[]
  /** Since when it has been there. */
  at: number
}

/**
 * Shows what was pushed, from the app or from its service worker. A conversation has one notification: a later message
 * takes the place of the earlier and counts them; one that comes again does so quietly. When it then says something else,
 * it was taken back, and no longer counts. To somebody who is looking at the app nothing is counted: they may have read it.
 */
export const showPushMessage = (
  registration: ServiceWorkerRegistration,
  message: PushMessage,
  isLookedAt = false,
): Promise<void> =>
  withNotificationLock(async () => {
    const { messageId, notification } = message
    if (!notification) return
    const before = await findShown(registration, messageTag(message))
    const ids = (!isLookedAt && before?.ids) || []
    const isKnown = before?.message.messageId === messageId
    const isTakenBack = isKnown && before.message.notification?.body !== notification.body
    const counted = isKnown ? ids : [...withoutId(ids, messageId), messageId]
    await showNotification(
      registration,
      { message, ids: isTakenBack ? withoutId(ids, messageId) : counted },
      !isKnown,
    )
  })

/** The conversation's notification, if there is one, no longer counts this message, and says `text` if it was its newest. */
export const recallPushMessage = (
  registration: ServiceWorkerRegistration,
  imGroupId: string,
  messageId: string,
  text: string | undefined,
): Promise<void> =>
  withNotificationLock(async () => {
    const shown = await findShown(registration, conversationTag(imGroupId))
    if (!shown) return
    const { message, ids } = shown
    const reworded = text && {
      ...message,
      data: { ...message.data, image: '', imageUrl: '', sender_name: '' },
      notification: { title: message.notification?.title, body: text },
    }
    await showNotification(
      registration,
      { message: reworded || message, ids: withoutId(ids, messageId) },
      false,
    )
  })

const withoutId = (ids: readonly string[], id: string) => ids.filter((other) => other !== id)

async function findShown(registration: ServiceWorkerRegistration, tag: string): Promise<Shown | undefined> {
  const shown = (await registration.getNotifications({ tag })).map(({ data }): Shown => data)
  return shown.sort((one, other) => other.at - one.at)[0]
}

/** Nothing where notifications aren't allowed. */
async function showNotification(
  registration: ServiceWorkerRegistration,
  { message, ids }: Omit<Shown, 'at'>,
  isNew: boolean,
): Promise<void> {
  const { data, notification } = message
  const { title = 'Zorvi', body = '' } = notification ?? {}
  const image = data.image || data.imageUrl || notification?.android?.imageUrl
  const isFromCharacter = data.group_type === '10' && data.sender_name
  const tag = messageTag(message)
  const shown: Shown = { message, ids, at: Date.now() }
  try {
    // There, a notification takes no place of another with the same tag.
    const before = isSafari(navigator.userAgent) ? await registration.getNotifications({ tag }) : []
    await registration.showNotification(ids.length > 1 ? `${title} (${ids.length})` : title, {
      body: isFromCharacter ? `${data.sender_name}: ${body}` : body,
      tag,
      renotify: isNew,
      icon: data.avatar || image || '/icons/icon-192.png',
      badge,
      ...(image && { image }),
      data: shown,
    } as NotificationOptions)
    for (const notification of before) closeNotification(notification)
  } catch (error) {
    console.warn('A notification is not shown:', error)
  }
}

/** The message that a notification was made of; others have none. */
export const pushMessageOf = ({ data }: Notification): PushMessage | undefined =>
  (data as Shown | undefined)?.message

export const conversationTag = (imGroupId: string) => `conversation ${imGroupId}`

function messageTag({ data, messageId }: PushMessage): string {
  try {
    const { groupId } = JSON.parse(data.type === 'tazuri' ? (data.bundle ?? '') : '')
    if (groupId) return conversationTag(String(groupId))
  } catch {
    // It stands for itself.
  }
  return messageId
}

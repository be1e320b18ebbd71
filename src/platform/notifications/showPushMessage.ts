import { inTurn } from './inTurn'
import type { PushMessage } from './PushMessage'

/** The app's sign, at the top of the phone's screen. */
const badge = '/icons/badge-96.png'

interface Shown {
  message: PushMessage
  /** Of the messages that it counts. */
  ids: string[]
}

/**
 * Shows what was pushed, from the app or from its service worker. A conversation has one notification: a later message
 * takes the place of the earlier and counts them; one that comes again does so quietly. When it then says something else,
 * it was taken back, and no longer counts.
 */
export const showPushMessage = (
  registration: ServiceWorkerRegistration,
  message: PushMessage,
): Promise<void> =>
  inTurn(async () => {
    const { messageId, notification } = message
    if (!notification) return
    const before = await shownAs(registration, tagOf(message))
    const ids = before?.ids ?? []
    const isKnown = before?.message.messageId === messageId
    const isTakenBack = isKnown && before.message.notification?.body !== notification.body
    const counted = isKnown ? ids : [...without(ids, messageId), messageId]
    await show(registration, { message, ids: isTakenBack ? without(ids, messageId) : counted }, !isKnown)
  })

/** The conversation's notification, if there is one, no longer counts this message, and says `text` if it was its newest. */
export const takeBackPushMessage = (
  registration: ServiceWorkerRegistration,
  imGroupId: string,
  messageId: string,
  text: string | undefined,
): Promise<void> =>
  inTurn(async () => {
    const shown = await shownAs(registration, tagOfConversation(imGroupId))
    if (!shown) return
    const { message, ids } = shown
    const reworded = text && {
      ...message,
      data: { ...message.data, image: '', imageUrl: '', sender_name: '' },
      notification: { title: message.notification?.title, body: text },
    }
    await show(registration, { message: reworded || message, ids: without(ids, messageId) }, false)
  })

const without = (ids: readonly string[], id: string) => ids.filter((other) => other !== id)

async function shownAs(registration: ServiceWorkerRegistration, tag: string): Promise<Shown | undefined> {
  const [notification] = await registration.getNotifications({ tag })
  return notification?.data
}

/** Nothing where notifications aren't allowed. */
async function show(registration: ServiceWorkerRegistration, shown: Shown, isNew: boolean): Promise<void> {
  const { message, ids } = shown
  const { data, notification } = message
  const { title = 'Zorvi', body = '' } = notification ?? {}
  const picture = data.image || data.imageUrl || notification?.android?.imageUrl
  const isFromCharacter = data.group_type === '10' && data.sender_name
  try {
    await registration.showNotification(ids.length > 1 ? `${title} (${ids.length})` : title, {
      body: isFromCharacter ? `${data.sender_name}: ${body}` : body,
      tag: tagOf(message),
      renotify: isNew,
      icon: data.avatar || picture || '/icons/icon-192.png',
      badge,
      ...(picture && { image: picture }),
      data: shown,
    } as NotificationOptions)
  } catch (error) {
    console.warn('A notification is not shown:', error)
  }
}

/** The message that a notification was made of; others have none. */
export const messageOf = ({ data }: Notification): PushMessage | undefined =>
  (data as Shown | undefined)?.message

export const tagOfConversation = (imGroupId: string) => `conversation ${imGroupId}`

function tagOf({ data, messageId }: PushMessage): string {
  try {
    const { groupId } = JSON.parse(data.type === 'tazuri' ? (data.bundle ?? '') : '')
    if (groupId) return tagOfConversation(String(groupId))
  } catch {
    // It stands for itself.
  }
  return messageId
}

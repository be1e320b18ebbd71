import { inTurn } from './inTurn'
import type { PushMessage } from './PushMessage'

/** The app's sign, at the top of the phone's screen. */
export const badge = '/icons/badge-96.png'

interface Shown {
  message: PushMessage
  /** How many it stands for. */
  count: number
}

/**
 * Shows what was pushed, from the app or from its service worker. A conversation has one notification: a later message
 * takes the place of the earlier and counts them; one that comes again, as when it was taken back, does so quietly.
 * Nothing where notifications aren't allowed.
 */
export const showPushMessage = (
  registration: ServiceWorkerRegistration,
  message: PushMessage,
): Promise<void> => inTurn(() => show(registration, message))

async function show(registration: ServiceWorkerRegistration, message: PushMessage): Promise<void> {
  const { data, messageId, notification } = message
  if (!notification) return
  const tag = tagOf(message)
  const [earlier] = await registration.getNotifications({ tag })
  const before = earlier?.data as Shown | undefined
  const isKnown = before?.message.messageId === messageId
  const count = (before?.count ?? 0) + (isKnown ? 0 : 1)
  const { title = 'Zorvi', body = '' } = notification
  const picture = data.image || data.imageUrl || notification.android?.imageUrl
  const isFromCharacter = data.group_type === '10' && data.sender_name
  const shown: Shown = { message: { ...message, messageId }, count }
  try {
    await registration.showNotification(count > 1 ? `${title} (${count})` : title, {
      body: isFromCharacter ? `${data.sender_name}: ${body}` : body,
      tag,
      renotify: !isKnown,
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

import { isSafari } from '../device/isSafari'
import { closeInTime } from './closeInTime'
import { inTurn } from './inTurn'
import type { PushMessage } from './PushMessage'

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
  inTurn(async () => {
    const { messageId, notification } = message
    if (!notification) return
    const before = await shownAs(registration, tagOf(message))
    const ids = (!isLookedAt && before?.ids) || []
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
  const shown = (await registration.getNotifications({ tag })).map(({ data }): Shown => data)
  return shown.sort((one, other) => other.at - one.at)[0]
}

/** Nothing where notifications aren't allowed. */
async function show(
  registration: ServiceWorkerRegistration,
  { message, ids }: Omit<Shown, 'at'>,
  isNew: boolean,
): Promise<void> {
  const { data, notification } = message
  const { title = 'Zorvi', body = '' } = notification ?? {}
  const picture = data.image || data.imageUrl || notification?.android?.imageUrl
  const isFromCharacter = data.group_type === '10' && data.sender_name
  const tag = tagOf(message)
  const shown: Shown = { message, ids, at: Date.now() }
  try {
    // There, a notification takes no place of another with the same tag.
    const before = isSafari(navigator.userAgent) ? await registration.getNotifications({ tag }) : []
    await registration.showNotification(ids.length > 1 ? `${title} (${ids.length})` : title, {
      body: isFromCharacter ? `${data.sender_name}: ${body}` : body,
      tag,
      renotify: isNew,
      icon: data.avatar || picture || '/icons/icon-192.png',
      badge,
      ...(picture && { image: picture }),
      data: shown,
    } as NotificationOptions)
    for (const notification of before) closeInTime(notification)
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

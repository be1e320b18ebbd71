/*
 * Registers the handlers that act on messages already posted in a group: forwarding, recalling and
 * reacting. Handlers given a message id resolve it through `requireMessage`, so they share one
 * check of existence, recall state and membership. Reactions live in `Reactions` on top of the
 * shared store, and their counts are copied into the message as `votes` after a change. A request
 * is turned down either by a thrown `HttpError` or by a reply with `success: false`.
 */
import {
  forwardMessages,
  getOwnReactionsInGroup,
  getReactions,
  recallMessage,
  toggleReaction,
} from '../../src/model/message/messageEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { imUserId } from '../messaging/imUserId'
import { serve } from '../serve'
import { type Group, isMember } from './Groups'
import { type MessagePayload, MessageType } from './MessagePayload'
import { Reactions } from './Reactions'

/** Limits per request, because forwarding blocks the back end. `items` applies to messages and to groups. */
const forwardLimits = { items: 100, noteLength: 20_000, totalLength: 20_000_000 }
/** The app allows recalling for ten minutes. The rest is for slow requests. */
const recallTimeout = 12 * 60_000

/**
 * Top-level fields that a forwarded copy keeps; one that isn't listed here is dropped silently.
 * `votes` is absent, so a copy starts without the original's reactions. `payload` is handled
 * separately in `forwardedPayload`.
 */
const forwardedKeys = [
  'content',
  'content_type',
  'assistant_action_type',
  'attachments',
  'mention_users',
  'notification_type',
  'output_params',
  'quoted_message_ids',
  'streaming_type',
  'translation',
]

export function messageActionRoutes(backend: Backend): void {
  const { groups, groupMessages, messaging, store } = backend
  const reactions = new Reactions(store)

  // Membership is checked at the time of the request, so somebody who has left the group can't use
  // its messages any more. All failures give the same 404, which doesn't reveal whether the id
  // exists.
  const requireMessage = (userId: string, imMessageId: string) => {
    const message = messaging.message(imMessageId)
    const group = groups.byImId(message?.groupId ?? '')
    if (!message || message.isRecalled || !group || !isMember(group, userId)) {
      throw new HttpError(404, 'This message is no longer available.')
    }
    return { message, group }
  }

  /** Everything that can contain URLs of uploaded files: messages, and avatars of users, groups and assistants. */
  function* textsWithFiles(): Generator<string> {
    const profiles = store.collection<{ avatarUrl?: string }>('gameProfiles').all()
    const assistants = groups.all().map((group) => group.assistant)
    const avatarOwners = [...backend.accounts.all(), ...profiles, ...groups.all(), ...assistants]
    for (const { avatarUrl = '' } of avatarOwners) yield avatarUrl
    for (const { params } of messaging.allMessages()) yield* Object.values(params)
  }

  serve(backend, forwardMessages, (fields, { id }) => {
    const { group_ids: groupIds, message_ids: messageIds, user_input } = fields
    const note = user_input ?? ''
    const tooMuchError = new HttpError(400, 'That’s too much to forward at once. Please send less.')
    const hasWrongItemCount = [groupIds.length, messageIds.length].some(
      (count) => count < 1 || count > forwardLimits.items,
    )
    if (hasWrongItemCount || note.length > forwardLimits.noteLength) throw tooMuchError
    // One unavailable message throws here, before anything is posted, so the whole request fails.
    const originals = messageIds.map((imId) => requireMessage(id, imId).message)
    const content = originals.flatMap(({ params }) => Object.values(params)).join('')
    // The size counts once per target group: 250,000 characters to 80 groups make exactly
    // 20,000,000 and pass, while 81 groups are refused.
    if (content.length * groupIds.length > forwardLimits.totalLength) throw tooMuchError
    const messages = originals.map((message) => groupMessages.parsePayload(message))
    const targets = groupIds.map((imId) => groups.byImId(imId))
    const isTarget = (group: Group | undefined) => group !== undefined && isMember(group, id)
    // All targets are checked before the first post, so one wrong group means that no group gets
    // anything.
    if (!targets.every(isTarget)) return { success: false, message: 'You’re no longer in that group.' }

    for (const group of targets as Group[]) {
      const sender = { sender_user: groupMessages.userIn(group, id) }
      for (const message of messages) {
        groupMessages.post(group, {
          ...forwardedPayload(message),
          ...sender,
          message_type: MessageType.retweet,
        })
      }
      // A note of nothing but spaces is skipped; any other is posted untrimmed, after the
      // forwarded messages.
      if (note.trim()) {
        groupMessages.post(group, { ...sender, content: note, message_type: MessageType.chat })
      }
    }
    return { success: true, message: '' }
  })

  /** `message_id` is the back end's id, not the one of the messaging service. */
  serve(backend, recallMessage, ({ message_id }, { id }) => {
    const { message, group } = requireMessage(id, messaging.messageByReference(message_id)?.id ?? '')
    // `from` holds an id of the messaging service, so the user's id is converted before comparing.
    if (message.from !== imUserId(id)) {
      return { success: false, message: 'You can only recall your own messages.' }
    }
    if (Date.now() - message.time > recallTimeout) {
      return { success: false, message: 'You can only recall a message within 10 minutes.' }
    }
    const recalledMessages = groupMessages.recall(group, message)
    const content = recalledMessages.flatMap(({ params }) => Object.values(params)).join()
    // Passes the generator function itself, so the texts still in use are read after the recall,
    // not before it.
    backend.files.deleteUnreferenced(content, id, textsWithFiles)
    backend.messageNotifications.notifyRecall(recalledMessages)
    for (const recalledMessage of recalledMessages) reactions.clear(recalledMessage.id)
    return { success: true, message: '' }
  })

  /** Sending the same reaction again removes it. */
  serve(backend, toggleReaction, ({ third_message_id, vote_type }, { id }) => {
    // Accepts exactly one digit, so "6", "10" and an empty string are refused and `Number` below
    // can't give NaN.
    if (!/^[0-5]$/.test(vote_type)) throw new HttpError(400, 'This reaction doesn’t exist.')
    const { message } = requireMessage(id, third_message_id)
    reactions.toggle(message.groupId, message.id, id, Number(vote_type))
    // Must follow the toggle, because the counts are read from the updated reactions.
    groupMessages.edit(message.id, { votes: reactions.counts(message.id) })
    return { success: true, message: '' }
  })

  serve(backend, getOwnReactionsInGroup, ({ third_group_id }, { id }) => {
    // Reactions are stored under `message.groupId`, so this has to be the messaging service's
    // group id, not the back end's.
    const ownReactions = reactions.ofUser(id, third_group_id)
    return {
      success: true,
      data: ownReactions.map(([messageId, type]) => ({ message_id: messageId, vote_type: type })),
    }
  })

  serve(backend, getReactions, ({ third_message_id }, { id }) => {
    const { message, group } = requireMessage(id, third_message_id)
    const messageReactions = reactions.ofMessage(message.id).map(([userId, type]) => {
      const { username, usernick, avatar_url } = groupMessages.userIn(group, userId)
      return { user_id: userId, username: usernick ?? username, avatar_url, vote_type: type }
    })
    return { success: true, data: { message_votes: messageReactions } }
  })
}

function forwardedPayload(message: MessagePayload): MessagePayload {
  // Drops null and undefined but keeps other falsy values: `{ content: '', translation: null }`
  // becomes `{ content: '' }`.
  const forwardedFields = forwardedKeys
    .filter((key) => message[key] != null)
    .map((key) => [key, message[key]])
  const { start_message_id: _, ...payload } = message.payload ?? {}
  return { ...Object.fromEntries(forwardedFields), ...(message.payload && { payload }) }
}

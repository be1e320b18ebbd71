/*
 * Serves forwarding, recalling and reactions for messages that are already in a group. A message
 * id from the app first passes `messageFor`, which yields the message with its group or ends the
 * request with a 404. Reactions are kept in `votes`, and their counts are written back into the
 * message whenever somebody toggles one. Recalling also removes what hangs on the message: files
 * no longer used elsewhere, its notification and its reactions.
 */
import {
  forwardMessages,
  getOwnReactions,
  getReactions,
  recallMessage,
  toggleReaction,
} from '../../src/model/message/messageCalls'
import type { Backend } from '../Backend'
import { imUserId } from '../messaging/imUserId'
import { Refusal } from '../Refusal'
import { serve } from '../serve'
import { type Group, isMember } from './Groups'
import { type MessagePayload, MessageType } from './MessagePayload'
import { Reactions } from './Reactions'

/** So many messages and groups at once, so long a text, and so many letters of JSON in all: nobody else is served meanwhile. */
const forwardLimits = { items: 100, noteLength: 20_000, totalLength: 20_000_000 }
/** The app offers it for ten whole minutes, and a slow request takes its time. */
const recallTimeout = 12 * 60_000

/** What a forwarded message takes along. */
const forwardedKeys = [
  'content',
  'content_type',
  'assistant_action_type',
  'attachments',
  'mention_users',
  'notification_type',
  'output_params',
  'streaming_type',
  'translation',
]

export function messageRoutes(backend: Backend): void {
  const { groups, groupMessages, messaging, store } = backend
  const votes = new Reactions(store)

  // Returns the message and its group together, because callers need both and the group is found
  // through the message. A message that is unknown, recalled or in a group the user doesn't belong
  // to gives the same answer.
  const messageFor = (userId: string, imMessageId: string) => {
    const message = messaging.message(imMessageId)
    const group = groups.byImId(message?.groupId ?? '')
    if (!message || message.isRecalled || !group || !isMember(group, userId)) {
      throw new Refusal(404, 'This message is no longer available.')
    }
    return { message, group }
  }

  /** Whatever names files: messages, and the pictures of people, groups and their assistants. */
  function* textsWithFiles(): Generator<string> {
    const profiles = store.collection<{ avatarUrl?: string }>('gameProfiles').all()
    const assistants = groups.all().map((group) => group.assistant)
    const pictured = [...backend.accounts.all(), ...profiles, ...groups.all(), ...assistants]
    // The default turns a missing picture into an empty text, so the generator yields strings
    // only.
    for (const { avatarUrl = '' } of pictured) yield avatarUrl
    for (const { params } of messaging.allMessages()) yield* Object.values(params)
  }

  serve(backend, forwardMessages, (question, { id }) => {
    const { group_ids: groupIds, message_ids: messageIds, user_input } = question
    const input = user_input ?? ''
    const tooMuch = new Refusal(400, 'That’s too much to forward at once. Please send less.')
    const counts = [groupIds.length, messageIds.length]
    // Empty lists are refused as well as long ones. Ids are counted as sent, so duplicates count
    // too.
    if (
      counts.some((count) => count < 1 || count > forwardLimits.items) ||
      input.length > forwardLimits.noteLength
    )
      throw tooMuch
    const originals = messageIds.map((imId) => messageFor(id, imId).message)
    const written = originals.flatMap(({ params }) => Object.values(params)).join('')
    // The text is posted once per group, so its length is multiplied: 5,000,000 characters fit
    // into four groups but not into five.
    if (written.length * groupIds.length > forwardLimits.totalLength) throw tooMuch
    const messages = originals.map((message) => groupMessages.parsePayload(message))
    const targets = groupIds.map((imId) => groups.byImId(imId))
    const isTarget = (group: Group | undefined) => group !== undefined && isMember(group, id)
    if (!targets.every(isTarget)) return { success: false, message: 'You’re no longer in that group.' }

    // The cast holds because `isTarget` has ruled out undefined for every entry. Nothing has been
    // posted up to here, so a refusal above leaves no group with half of the messages.
    for (const group of targets as Group[]) {
      // Looked up per group, and used for the copies as well as the note: the forwarder appears as
      // the sender, not the original author.
      const sender = { sender_user: groupMessages.userIn(group, id) }
      for (const message of messages) {
        groupMessages.post(group, {
          ...forwardedPayload(message),
          ...sender,
          message_type: MessageType.retweet,
        })
      }
      if (input.trim()) {
        groupMessages.post(group, { ...sender, content: input, message_type: MessageType.chat })
      }
    }
    return { success: true, message: '' }
  })

  /** `message_id` is the back end's own id. */
  serve(backend, recallMessage, ({ message_id }, { id }) => {
    const { message, group } = messageFor(id, messaging.messageByReference(message_id)?.id ?? '')
    if (message.from !== imUserId(id)) {
      return { success: false, message: 'You can only recall your own messages.' }
    }
    // The limit is 720,000 ms, so a message that is eleven minutes old can still be recalled,
    // although the reply speaks of ten.
    if (Date.now() - message.time > recallTimeout) {
      return { success: false, message: 'You can only recall a message within 10 minutes.' }
    }
    // Collected before the recall, so the names of the files are at hand whatever the recall does
    // to the message.
    const written = Object.values(message.params).join()
    groupMessages.recall(group, message)
    // Has to come after the recall: `textsWithFiles` goes through all messages, and this one's own
    // text would otherwise count as a use of its files.
    backend.files.deleteUnreferenced(written, id, textsWithFiles)
    backend.messageNotifications.recall(message)
    votes.clear(message.id)
    return { success: true, message: '' }
  })

  /** The same face again takes it back. */
  serve(backend, toggleReaction, ({ third_message_id, vote_type }, { id }) => {
    if (!/^[0-5]$/.test(vote_type)) throw new Refusal(400, 'This reaction doesn’t exist.')
    const { message } = messageFor(id, third_message_id)
    votes.toggle(message.groupId, message.id, id, Number(vote_type))
    // Writes fresh totals into the message after the toggle, so the message carries the counts
    // itself.
    groupMessages.edit(message.id, { votes: votes.counts(message.id) })
    return { success: true, message: '' }
  })

  serve(backend, getOwnReactions, ({ third_group_id }, { id }) => {
    const own = votes.ofUser(id, third_group_id)
    return {
      success: true,
      data: own.map(([messageId, type]) => ({ message_id: messageId, vote_type: type })),
    }
  })

  serve(backend, getReactions, ({ third_message_id }, { id }) => {
    const { message, group } = messageFor(id, third_message_id)
    const voters = votes.ofMessage(message.id).map(([userId, type]) => {
      const { username, usernick, avatar_url } = groupMessages.userIn(group, userId)
      // Only a null or undefined `usernick` falls back to `username`; an empty one is kept.
      return { user_id: userId, username: usernick ?? username, avatar_url, vote_type: type }
    })
    return { success: true, data: { message_votes: voters } }
  })
}

function forwardedPayload(message: MessagePayload): MessagePayload {
  const kept = forwardedKeys.filter((key) => message[key] != null).map((key) => [key, message[key]])
  // Copies the payload without `start_message_id` and leaves the original object unchanged. The
  // next line adds `payload` only if the message had one.
  const { start_message_id: _, ...payload } = message.payload ?? {}
  return { ...Object.fromEntries(kept), ...(message.payload && { payload }) }
}

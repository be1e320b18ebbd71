import type { Backend } from '../Backend'
import { imUserId } from '../messaging/credentials'
import { Refusal } from '../Refusal'
import { objectOf, text } from '../schemas'
import { type Group, isMember } from './Groups'
import { type MessagePayload, MessageType } from './MessagePayload'
import { Votes } from './Votes'

const texts = { type: 'array', items: text, minItems: 1, maxItems: 100 } as const
/** The app offers it for ten whole minutes, and a slow request takes its time. */
const recallTime = 12 * 60_000

/** What a forwarded message takes along. */
const forwardedKeys = [
  'content',
  'content_type',
  'assistant_action_type',
  'attachments',
  'mention_users',
  'output_params',
  'streaming_type',
  'translation',
]

export function messageRoutes(backend: Backend): void {
  const { app, groups, groupMessages, messaging, store } = backend
  const votes = new Votes(store)

  const messageFor = (userId: string, imMessageId: string) => {
    const message = messaging.message(imMessageId)
    const group = groups.byIm(message?.groupId ?? '')
    if (!message || message.isRecalled || !group || !isMember(group, userId)) {
      throw new Refusal(404, 'This message is gone.')
    }
    return { message, group }
  }

  app.post<{ Body: { group_ids: string[]; message_ids: string[]; user_input?: string } }>(
    '/api/group_chat/forward_message',
    {
      schema: {
        body: {
          type: 'object',
          required: ['group_ids', 'message_ids'],
          properties: {
            group_ids: texts,
            message_ids: texts,
            user_input: { type: 'string', maxLength: 20_000 },
          },
        },
      },
    },
    async (request) => {
      const { id } = backend.userOf(request)
      const { group_ids: groupIds, message_ids: messageIds, user_input: input = '' } = request.body
      const messages = messageIds.map((imId) => groupMessages.read(messageFor(id, imId).message))
      const targets = groupIds.map((imId) => groups.byIm(imId))
      const isTarget = (group: Group | undefined) => group !== undefined && isMember(group, id)
      if (!targets.every(isTarget)) return { success: false, message: 'You are no longer in that group.' }

      for (const group of targets as Group[]) {
        const sender = { sender_user: groupMessages.person(group, id) }
        for (const message of messages) {
          groupMessages.post(group, { ...forwarded(message), ...sender, message_type: MessageType.retweet })
        }
        if (input.trim()) {
          groupMessages.post(group, { ...sender, content: input, message_type: MessageType.chat })
        }
      }
      return { success: true, message: '' }
    },
  )

  /** `message_id` is the back end's own id. */
  app.post<{ Body: { message_id: string } }>(
    '/api/group_chat/message_withdraw',
    { schema: { body: objectOf({ message_id: text }) } },
    async (request) => {
      const { id } = backend.userOf(request)
      const { message, group } = messageFor(
        id,
        messaging.messageByReference(request.body.message_id)?.id ?? '',
      )
      if (message.from !== imUserId(id)) {
        return { success: false, message: 'Only the person who wrote a message can recall it.' }
      }
      if (Date.now() - message.time > recallTime) {
        return { success: false, message: 'Messages can be recalled for ten minutes.' }
      }
      messaging.recall(message.id)
      votes.forget(message.id)
      const { username, usernick } = groupMessages.person(group, id)
      groupMessages.notice(group, 'message_recall', { dto_user_id: id, user_name: usernick ?? username })
      return { success: true, message: '' }
    },
  )

  /** The same face again takes it back. */
  app.post<{ Body: { third_message_id: string; vote_type: string } }>(
    '/api/group_chat/message_vote',
    {
      schema: {
        body: objectOf({ third_message_id: text, vote_type: { type: 'string', pattern: '^[0-5]$' } }),
      },
    },
    async (request) => {
      const { id } = backend.userOf(request)
      const { message } = messageFor(id, request.body.third_message_id)
      votes.toggle(message.groupId, message.id, id, Number(request.body.vote_type))
      groupMessages.edit(message.id, { votes: votes.counts(message.id) })
      return { success: true, message: '' }
    },
  )

  app.post<{ Body: { third_group_id: string } }>(
    '/api/group_chat/get_user_vote_in_group',
    { schema: { body: objectOf({ third_group_id: text }) } },
    async (request) => {
      const { id } = backend.userOf(request)
      const own = votes.of(id, request.body.third_group_id)
      return {
        success: true,
        data: own.map(([messageId, type]) => ({ message_id: messageId, vote_type: type })),
      }
    },
  )

  app.post<{ Body: { third_message_id: string } }>(
    '/api/group_chat/get_user_vote',
    { schema: { body: objectOf({ third_message_id: text }) } },
    async (request) => {
      const { id } = backend.userOf(request)
      const { message, group } = messageFor(id, request.body.third_message_id)
      const voters = votes.on(message.id).map(([userId, type]) => {
        const { username, usernick, avatar_url } = groupMessages.person(group, userId)
        return { user_id: userId, username: usernick ?? username, avatar_url, vote_type: type }
      })
      return { success: true, data: { message_votes: voters } }
    },
  )
}

function forwarded(message: MessagePayload): MessagePayload {
  const kept = forwardedKeys.filter((key) => message[key] != null).map((key) => [key, message[key]])
  const { start_message_id: _, ...payload } = message.payload ?? {}
  return { ...Object.fromEntries(kept), ...(message.payload && { payload }) }
}

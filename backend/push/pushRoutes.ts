/*
 * Connects HTTP requests to push notifications. Registering hands a device token to `push` under
 * the user and the current session, and clearing passes on the same session, which is then signed
 * out. Another endpoint posts the assistant's greeting to the user's own assistant group, and two
 * `/dev` routes give out the public key and send a test notification.
 */
import { randomUUID } from 'node:crypto'
import { recordOf, required, strictly, text } from '../../src/core/json/Codec'
import { GroupType } from '../../src/model/group/GroupExtension'
import { clearPushToken, requestAssistantMessage, setPushToken } from '../../src/model/pushEndpoints'
import type { PushMessage } from '../../src/platform/notifications/PushMessage'
import type { Backend } from '../Backend'
import { isMember } from '../groups/Groups'
import { HttpError } from '../HttpError'
import { requireLocalRequest } from '../requireLocalRequest'
import { serve } from '../serve'
import { languageFromHeaders, translate } from '../translate'

const maxTokenLength = 4096
const PushRequest = strictly(recordOf({ email: required(text) }))

export function pushRoutes(backend: Backend): void {
  const { accounts, app, groupMessages, groups, push } = backend

  serve(backend, setPushToken, ({ firebase_token: token, language_code: language }, { id }, { request }) => {
    // Rejects an empty token too. The limits are inclusive: a token of 4096 characters passes and
    // one of 4097 doesn't, and a language code may have up to 20.
    if (!token || token.length > maxTokenLength || language.length > 20)
      throw new HttpError(400, 'This isn’t a valid token.')
    push.register(id, { token, language, session: backend.sessionIdOf(request) })
    return { success: true }
  })

  serve(backend, clearPushToken, (_, { id }, { request }) => {
    const session = backend.sessionIdOf(request)
    push.unregister(id, session)
    accounts.signOut(session)
    return { success: true }
  })

  serve(backend, requestAssistantMessage, ({ user_id }, { id }, { request }) => {
    if (user_id !== id) throw new HttpError(403, 'You can only do this for yourself.')
    // Takes the first match, so a user in several assistant groups gets the greeting in the one
    // that `all` lists first.
    const group = groups.all().find((group) => group.type === GroupType.assistant && isMember(group, id))
    if (!group) throw new HttpError(404, 'This group doesn’t exist yet.')
    // With this `streaming_type`, no notification is sent. The user has just opened the one that announced the message.
    const content = translate(languageFromHeaders(request.headers), 'Hey, I’m here! Where should we start?')
    groupMessages.post(group, { content, streaming_type: 0 })
    return { group_id: group.imId }
  })

  /** Public VAPID key, which browsers need to subscribe to push messages. */
  app.get('/dev/push-key', async () => push.webPush.publicKey)

  /** For testing: sends any notification to the user with this `email`. */
  app.post('/dev/push', async (request) => {
    requireLocalRequest(request)
    const { body } = request
    // Takes `email` out, because it only selects the recipient and isn't part of the message.
    const { email, ...message } = body as PushMessage & { email: string }
    const account = PushRequest.read(body) && accounts.byEmail(email)
    if (!account) throw new HttpError(404, 'There’s no account with this email.')
    // A caller can choose the `messageId`. A random one fills in if it's missing or null.
    await push.send(account.id, { ...message, messageId: message.messageId ?? randomUUID() })
    return {}
  })
}

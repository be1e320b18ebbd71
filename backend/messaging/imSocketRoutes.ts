/*
 * Runs the messaging protocol over a WebSocket, from login to close. An incoming text is parsed,
 * answered inside a store transaction and sent back under the number its request carried. The
 * session, the current token and the expiry timers live in the closure of one connection's
 * handler, so connections share only the messaging service and the store. Until a login succeeds,
 * a client can do no more than ping.
 */
import { ImError, ImErrorCode } from '../../src/platform/im/ImClient'
import {
  createImError,
  type FromService,
  maxMessageLength,
  type ServiceRequestName,
  type ServiceRequests,
} from '../../src/platform/im/protocol'
import type { Backend } from '../Backend'
import type { Store } from '../Store'
import type { ClientConnection, ConnectionHandler } from '../WebSocketRouter'
import { tokenExpiryWarningMs } from './ImTokens'
import type { ConnectedClient, Messaging } from './Messaging'
import { parseImRequest } from './parseImRequest'

/** Serves the app's messaging clients at `/im`. */
export function imSocketRoutes({ sockets, messaging, store }: Backend): void {
  // A character takes at most four bytes in UTF-8, hence the factor.
  const options = { maxMessageBytes: maxMessageLength * 4, pingInterval: 30_000 }
  sockets.serve('/im', options, (connection) => handleConnection(connection, messaging, store))
}

function handleConnection(
  connection: ClientConnection,
  messaging: Messaging,
  store: Store,
): ConnectionHandler {
  let session: ConnectedClient | undefined
  let currentToken = ''
  let timers: NodeJS.Timeout[] = []

  /** Waits until all changes are on disk, so that no client knows about changes that a power cut could undo. */
  const send = (text: string) => connection.send(text, (act) => store.afterFlush(act))
  const sendJson = (message: FromService) => send(JSON.stringify(message))

  // Renewal calls this again, so the old timers have to go first; otherwise the connection would
  // still close when the replaced token expires.
  const scheduleTokenExpiry = (expiresAt: number) => {
    for (const timer of timers) clearTimeout(timer)
    const timeLeft = expiresAt - Date.now()
    timers = [
      connection.runAfter(timeLeft - tokenExpiryWarningMs, () => sendJson({ tell: 'tokenWillExpire' })),
      connection.runAfter(timeLeft, () => connection.close()),
    ]
  }

  // Shared by login and renewal. Verification comes first: if it throws, the current token and its
  // timers stay as they were.
  const acceptToken = (userId: string, newToken: string) => {
    const token = messaging.tokens.verifyToken(userId, newToken)
    currentToken = newToken
    scheduleTokenExpiry(token.expiresAt)
    return token
  }

  const login = ({
    userId,
    token: newToken,
    deviceId,
    deviceName,
    since,
  }: ServiceRequests['login']['ask']) => {
    if (session) throw createImError('alreadyLoggedIn')
    const token = acceptToken(userId, newToken)
    if (!messaging.tokens.claimDevice(token, deviceId)) throw createImError('loggedInElsewhere')
    session = {
      userId,
      deviceId,
      deviceName,
      isCaughtUp: false,
      send,
      close: () => {
        // Refuse requests that still arrive before the client has closed its side.
        session = undefined
        // Texts passed to `send` wait for the flush as well, so closing at once could cut off what
        // is still queued.
        store.afterFlush(() => connection.close())
      },
    }
    return messaging.connect(session, since)
  }

  const respond = (
    request: ReturnType<typeof parseImRequest>,
  ): ServiceRequests[ServiceRequestName]['answer'] => {
    if (request.question === undefined) throw new ImError(ImErrorCode.refused, 'This isn’t a valid request')
    const { question, ask } = request
    if (question === 'ping') return { time: Date.now() }
    if (question === 'login') return login(ask)
    // Ping and login work without a session; the requests below act for the user id that was set
    // at login.
    if (!session) throw createImError('notLoggedIn')
    const { userId } = session
    switch (question) {
      case 'logout':
        messaging.tokens.logOut(currentToken)
        messaging.disconnect(session)
        session = undefined
        return {}
      case 'renewToken':
        acceptToken(userId, ask.token)
        return {}
      case 'send':
        return messaging.send(userId, ask)
      case 'changes':
        return messaging.changes(session, ask)
      case 'conversations':
        return messaging.conversations(userId, ask)
      case 'history':
        return messaging.history(userId, ask)
      case 'group':
        return messaging.group(userId, ask.groupId)
      // `mark`, `read` and `forget`
      default:
        // The compiler can't pair the question with its own type of `ask` here, hence the cast.
        messaging[question](userId, ask as never)
        return {}
    }
  }

  return {
    handleMessage(text) {
      const request = parseImRequest(text)
      const answerTo = request.number
      try {
        // A throw inside the transaction skips this answer, and the client gets the error below
        // under the same number instead.
        sendJson({ answerTo, answer: store.transaction(() => respond(request)) })
      } catch (error) {
        if (!(error instanceof ImError)) console.error('A messaging request failed:', error)
        const { code, description } =
          error instanceof ImError
            ? error
            : { code: ImErrorCode.refused, description: 'custom internal error' }
        sendJson({ answerTo, error: { code, description } })
      }
    },
    handleClose() {
      // After a logout or `close` the session is already undefined, so it isn't disconnected here
      // a second time.
      if (session) messaging.disconnect(session)
    },
  }
}

import { ImError, ImErrorCode } from '../../src/platform/im/ImClient'
import {
  createImError,
  type FromService,
  maxMessageLength,
  type Question,
  type Questions,
} from '../../src/platform/im/protocol'
import type { Backend } from '../Backend'
import type { ClientConnection, ConnectionHandler } from '../Sockets'
import type { Store } from '../Store'
import { expiryWarningMs } from './ImTokens'
import type { ImSession, Messaging } from './Messaging'
import { parseImRequest } from './parseImRequest'

/** Serves the app's messaging clients at `/im`. */
export function imSocketRoutes({ sockets, messaging, store }: Backend): void {
  const options = { maxMessageBytes: maxMessageLength * 4, pingInterval: 30_000 }
  sockets.serve('/im', options, (wire) => handleConnection(wire, messaging, store))
}

function handleConnection(wire: ClientConnection, messaging: Messaging, store: Store): ConnectionHandler {
  let session: ImSession | undefined
  let token = ''
  let timers: NodeJS.Timeout[] = []

  /** Nobody gets ahead of what a power cut leaves here. */
  const send = (text: string) => wire.send(text, (act) => store.afterFlush(act))
  const tell = (message: FromService) => send(JSON.stringify(message))

  const watchToken = (expiresAt: number) => {
    for (const timer of timers) clearTimeout(timer)
    const left = expiresAt - Date.now()
    timers = [
      wire.runAfter(left - expiryWarningMs, () => tell({ tell: 'tokenWillExpire' })),
      wire.runAfter(left, () => wire.close()),
    ]
  }

  const checked = (userId: string, text: string) => {
    const result = messaging.tokens.check(userId, text)
    token = text
    watchToken(result.expiresAt)
    return result
  }

  const login = ({ userId, token: text, deviceId, deviceName, since }: Questions['login']['ask']) => {
    if (session) throw createImError('alreadyLoggedIn')
    const login = checked(userId, text)
    if (!messaging.tokens.claimDevice(login, deviceId)) throw createImError('loggedInElsewhere')
    session = {
      userId,
      deviceId,
      deviceName,
      isCaughtUp: false,
      send,
      close: () => {
        // The other side may take its time, and go on asking.
        session = undefined
        store.afterFlush(() => wire.close())
      },
    }
    return messaging.connect(session, since)
  }

  const answer = (asked: ReturnType<typeof parseImRequest>): Questions[Question]['answer'] => {
    if (asked.question === undefined) throw new ImError(ImErrorCode.refused, 'This isn’t a valid request')
    const { question, ask } = asked
    if (question === 'ping') return { time: Date.now() }
    if (question === 'login') return login(ask)
    if (!session) throw createImError('notLoggedIn')
    const { userId } = session
    switch (question) {
      case 'logout':
        messaging.tokens.logOut(userId, token)
        messaging.disconnect(session)
        session = undefined
        return {}
      case 'renewToken':
        checked(userId, ask.token)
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
      default:
        messaging[question](userId, ask as never)
        return {}
    }
  }

  return {
    handleMessage(text) {
      const question = parseImRequest(text)
      const answerTo = question.number
      try {
        tell({ answerTo, answer: store.transaction(() => answer(question)) })
      } catch (error) {
        if (!(error instanceof ImError)) console.error('A messaging question failed:', error)
        const { code, description } =
          error instanceof ImError
            ? error
            : { code: ImErrorCode.refused, description: 'custom internal error' }
        tell({ answerTo, error: { code, description } })
      }
    },
    handleClose() {
      if (session) messaging.disconnect(session)
    },
  }
}

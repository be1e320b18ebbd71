/*
 * Answers the messaging questions of one connection at a time and passes on what the service tells
 * it. Each frame is read, answered within `store.together` and replied to under its own number.
 * The connection's session, token and timers live in the closure of `serve`: a login sets them,
 * and most questions are refused until then.
 */
import { ImError, ImErrorCode } from '../../src/platform/im/ImClient'
import {
  type FromService,
  largestMessage,
  type Question,
  type Questions,
  refusal,
} from '../../src/platform/im/protocol'
import type { Backend } from '../Backend'
import type { Served, Wire } from '../Sockets'
import type { Store } from '../Store'
import { warning } from './Logins'
import type { Messaging, Session } from './Messaging'
import { readQuestion } from './readQuestion'

/** Serves the app's messaging clients at `/im`. */
export function socketRoutes({ sockets, messaging, store }: Backend): void {
  const options = { largestMessage: largestMessage * 4, pulse: 30_000 }
  sockets.serve('/im', options, (wire) => serve(wire, messaging, store))
}

function serve(wire: Wire, messaging: Messaging, store: Store): Served {
  let session: Session | undefined
  let token = ''
  let timers: NodeJS.Timeout[] = []

  /** Nobody gets ahead of what a power cut leaves here. */
  const send = (text: string) => wire.send(text, (act) => store.onceWritten(act))
  const tell = (message: FromService) => send(JSON.stringify(message))

  // Runs again on each renewal. The old timers have to go first, or the connection would still
  // close when the previous token expires.
  const watchToken = (expiresAt: number) => {
    for (const timer of timers) clearTimeout(timer)
    const left = expiresAt - Date.now()
    timers = [
      wire.after(left - warning, () => tell({ tell: 'tokenWillExpire' })),
      wire.after(left, () => wire.close()),
    ]
  }

  // The check comes first, so if it throws, the earlier token and its timers stay in force.
  const checked = (userId: string, text: string) => {
    const result = messaging.logins.check(userId, text)
    token = text
    watchToken(result.expiresAt)
    return result
  }

  const login = ({ userId, token: text, deviceId, deviceName, since }: Questions['login']['ask']) => {
    if (session) throw refusal('alreadyLoggedIn')
    const login = checked(userId, text)
    // Comes before the session is set, so a refused device stays logged out on this connection.
    if (!messaging.logins.takeDevice(login, deviceId)) throw refusal('loggedInElsewhere')
    session = {
      userId,
      deviceId,
      deviceName,
      isLive: false,
      tell: send,
      close: () => {
        // The other side may take its time, and go on asking.
        session = undefined
        store.onceWritten(() => wire.close())
      },
    }
    return messaging.open(session, since)
  }

  // The order matters: a ping and a login are handled before the session is required, and
  // everything below can rely on `userId`.
  const answer = (asked: ReturnType<typeof readQuestion>): Questions[Question]['answer'] => {
    if (asked.question === undefined) throw new ImError(ImErrorCode.refused, 'This isn’t a valid request')
    const { question, ask } = asked
    if (question === 'ping') return { time: Date.now() }
    if (question === 'login') return login(ask)
    if (!session) throw refusal('notLoggedIn')
    const { userId } = session
    switch (question) {
      case 'logout':
        // Uses the latest token, which a renewal may have replaced since the login.
        messaging.logins.end(userId, token)
        messaging.close(session)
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
      // Leaves `mark`, `read` and `forget`, whose names are also those of the methods. A new
      // question without a case of its own ends up here and gets an empty answer.
      default:
        messaging[question](userId, ask as never)
        return {}
    }
  }

  return {
    hear(text) {
      const question = readQuestion(text)
      const answerTo = question.number
      try {
        tell({ answerTo, answer: store.together(() => answer(question)) })
      } catch (error) {
        // An `ImError` is an expected refusal and goes to the client as it is. Anything else is
        // logged here, and the client only gets a general description.
        if (!(error instanceof ImError)) console.error('A messaging question failed:', error)
        const { code, description } =
          error instanceof ImError
            ? error
            : { code: ImErrorCode.refused, description: 'custom internal error' }
        tell({ answerTo, error: { code, description } })
      }
    },
    end() {
      // After a logout or a close by the service, the session is already unset, so it isn't closed
      // twice.
      if (session) messaging.close(session)
    },
  }
}

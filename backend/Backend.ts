import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { Account } from './accounts/Accounts'
import { Accounts } from './accounts/Accounts'
import type { Speak, Utterance } from './assistant/ReplyContext'
import { type CreditShortage, Credits } from './credits/Credits'
import { Files } from './files/Files'
import { Contacts } from './groups/Contacts'
import { GroupMessages } from './groups/GroupMessages'
import { type Group, Groups } from './groups/Groups'
import type { User } from './groups/MessagePayload'
import { HttpError } from './HttpError'
import { IdempotencyCache } from './IdempotencyCache'
import { Subscriptions } from './membership/Subscriptions'
import { Messaging } from './messaging/Messaging'
import { MessageNotifications } from './push/MessageNotifications'
import { PushNotifications } from './push/PushNotifications'
import type { WebPushSettings } from './push/WebPushClient'
import type { Store } from './Store'
import { FakeAppStore } from './store/FakeAppStore'
import { WebSocketRouter } from './WebSocketRouter'

export interface Settings {
  /** Skips the pauses that make the assistant and the games feel human, and shortens slow purchases. For tests. */
  skipsDelays: boolean
  /** URL at which users on other devices reach the app. */
  publicUrl?: string | undefined
  /** Where uploaded files are stored. Defaults to a temporary folder. */
  dataFolder?: string
  /** Shared secret that the app needs for uploads; see .env.development. */
  uploadPassphrase?: string | undefined
  /** STUN and TURN servers for voice calls. */
  iceServers?: RTCIceServer[]
  /** Without these settings, notifications only arrive while the app is open. */
  webPush?: WebPushSettings
}

/** Services that all modules of the back end share. Each module registers its own routes; see createApp.ts. */
export class Backend {
  readonly idempotencyCache: IdempotencyCache
  readonly sockets: WebSocketRouter
  readonly accounts: Accounts
  readonly files: Files
  readonly messaging: Messaging
  readonly groups: Groups
  readonly groupMessages: GroupMessages
  readonly contacts: Contacts
  readonly appStore: FakeAppStore
  readonly subscriptions: Subscriptions
  readonly credits: Credits
  readonly push: PushNotifications
  readonly messageNotifications: MessageNotifications
  /**
   * Starts a game in a group at the host's expense, or returns which limit prevents it. `questionId` is the message that
   * asked for it. Set by `gameRoutes`.
   */
  startGame: (host: User, parent: Group, origin: string, questionId: string) => CreditShortage | undefined =
    () => undefined

  /** Lets the assistant answer what a user says in a call. Set by `startAssistant`. */
  answerSpeech: (utterance: Utterance, speak: Speak) => void = () => {}

  constructor(
    readonly app: FastifyInstance,
    readonly store: Store,
    readonly settings: Settings,
  ) {
    this.idempotencyCache = new IdempotencyCache(store)
    this.sockets = new WebSocketRouter(app, settings.publicUrl)
    this.accounts = new Accounts(store)
    this.files = new Files(store, this.accounts, settings.dataFolder)
    this.messaging = new Messaging(store)
    this.groups = new Groups(store, this.messaging)
    this.groupMessages = new GroupMessages(this.messaging, this.groups, this.accounts, settings.publicUrl)
    this.contacts = new Contacts(store)
    this.appStore = new FakeAppStore(store, settings)
    this.subscriptions = new Subscriptions(store, this.appStore)
    this.credits = new Credits(store, this.subscriptions)
    const webPushSettings = settings.webPush ?? { allowedEndpoints: [], contact: '' }
    this.push = new PushNotifications(store, webPushSettings, this.accounts, this.messaging)
    this.messageNotifications = new MessageNotifications(
      this.push,
      this.groups,
      this.groupMessages,
      this.messaging,
      this.contacts,
    )
  }

  findUser(request: FastifyRequest): Account | undefined {
    return this.accounts.byToken(bearerTokenOf(request))
  }

  sessionIdOf(request: FastifyRequest): string {
    return this.accounts.sessionIdOf(bearerTokenOf(request))
  }

  /** Throws a 401 error if the request has no valid bearer token. */
  requireUser(request: FastifyRequest): Account {
    const account = this.findUser(request)
    if (!account) throw new HttpError(401, 'Your session has expired. Please sign in again.')
    return account
  }

  /** Origin for URLs in messages. Uses the public URL if there is one, because other users can't open localhost. */
  originOf({ host, protocol, headers }: FastifyRequest): string {
    const { publicUrl } = this.settings
    if (publicUrl) return new URL(publicUrl).origin
    // A reverse proxy that terminates TLS forwards plain http.
    const isHttps = String(headers['x-forwarded-proto']).startsWith('https')
    return `${isHttps ? 'https' : protocol}://${host}`
  }
}

const bearerTokenOf = (request: FastifyRequest) =>
  request.headers.authorization?.replace(/^Bearer /, '') ?? ''

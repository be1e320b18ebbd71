import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { Account } from './accounts/Accounts'
import { Accounts } from './accounts/Accounts'
import type { Language } from './assistant/languages/translations'
import type { Intent } from './assistant/parseIntent'
import { type CreditShortage, Credits } from './credits/Credits'
import { Files } from './files/Files'
import { GroupMessages } from './groups/GroupMessages'
import { type Group, Groups } from './groups/Groups'
import type { User } from './groups/MessagePayload'
import { Relationships } from './groups/Relationships'
import { IdempotencyCache } from './IdempotencyCache'
import { Subscriptions } from './membership/Subscriptions'
import { Messaging } from './messaging/Messaging'
import { MessageNotifications } from './push/MessageNotifications'
import { Push } from './push/Push'
import type { WebPushSettings } from './push/WebPushClient'
import { Refusal } from './Refusal'
import { Sockets } from './Sockets'
import type { Store } from './Store'
import { FakeAppStore } from './store/FakeAppStore'

export interface Settings {
  /** Tests want answers at once; people like them at a human pace. */
  skipsDelays: boolean
  /** Where people reach the app, if that is by another name than those of this machine. */
  publicUrl?: string | undefined
  /** Where files are kept; without one they are temporary. */
  dataFolder?: string
  /** Shared with the app, which can't upload without it; see .env.development. */
  uploadPassphrase?: string | undefined
  /** The servers that help two browsers in a call through their home routers. */
  iceServers?: RTCIceServer[]
  /** Without it, phones are told of messages while the app is open somewhere, and not after that. */
  webPush?: WebPushSettings
}

/** What the parts of the back end share. Each part registers its own routes; see createApp.ts. */
export class Backend {
  readonly idempotencyCache: IdempotencyCache
  readonly sockets: Sockets
  readonly accounts: Accounts
  readonly files: Files
  readonly messaging: Messaging
  readonly groups: Groups
  readonly groupMessages: GroupMessages
  readonly relationships: Relationships
  readonly appStore: FakeAppStore
  readonly subscriptions: Subscriptions
  readonly credits: Credits
  readonly push: Push
  readonly messageNotifications: MessageNotifications
  /** Begins a story in a group, at its host's cost, or says why it can't. The games take care of it. */
  startGame: (host: User, parent: Group, origin: string) => CreditShortage | undefined = () => undefined

  /** Makes or looks up what somebody has wished for elsewhere than in the chat. The assistant takes care of it. */
  startAssistantTask: (group: Group, asker: User, wish: Intent, language: Language) => void = () => {}

  constructor(
    readonly app: FastifyInstance,
    readonly store: Store,
    readonly settings: Settings,
  ) {
    this.idempotencyCache = new IdempotencyCache(store)
    this.sockets = new Sockets(app, settings.publicUrl)
    this.accounts = new Accounts(store)
    this.files = new Files(store, this.accounts, settings.dataFolder)
    this.messaging = new Messaging(store)
    this.groups = new Groups(store, this.messaging)
    this.groupMessages = new GroupMessages(this.messaging, this.groups, this.accounts)
    this.relationships = new Relationships(store)
    this.appStore = new FakeAppStore(store, settings)
    this.subscriptions = new Subscriptions(store, this.appStore)
    this.credits = new Credits(store, this.subscriptions)
    const relay = settings.webPush ?? { allowedEndpoints: [], contact: '' }
    this.push = new Push(store, relay, this.accounts, this.messaging)
    this.messageNotifications = new MessageNotifications(
      this.push,
      this.groups,
      this.groupMessages,
      this.messaging,
      this.relationships,
    )
  }

  /** Undefined when nobody valid sent it. */
  findUser(request: FastifyRequest): Account | undefined {
    return this.accounts.byToken(bearerTokenOf(request))
  }

  /** The sign-in behind the request. */
  sessionIdOf(request: FastifyRequest): string {
    return this.accounts.sessionIdOf(bearerTokenOf(request))
  }

  /** Whoever sent the request; answers 401 in the route's place when nobody valid did. */
  requireUser(request: FastifyRequest): Account {
    const account = this.findUser(request)
    if (!account) throw new Refusal(401, 'Your session has expired. Please sign in again.')
    return account
  }

  /** Where whoever asks reaches the app. Messages carry whole addresses: people open them in other browsers. */
  originOf({ host, hostname, protocol }: FastifyRequest): string {
    const address = this.settings.publicUrl && new URL(this.settings.publicUrl)
    // What serves https there may ask here without it.
    const isThere = address && address.hostname === hostname.toLowerCase()
    return `${isThere ? address.protocol : `${protocol}:`}//${host}`
  }
}

const bearerTokenOf = (request: FastifyRequest) =>
  request.headers.authorization?.replace(/^Bearer /, '') ?? ''

import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { Account } from './accounts/Accounts'
import { Accounts } from './accounts/Accounts'
import type { Language } from './assistant/languages/speech'
import type { Wish } from './assistant/wishes'
import { Credits, type Shortage } from './credits/Credits'
import { Files } from './files/Files'
import { GroupMessages } from './groups/GroupMessages'
import { type Group, Groups } from './groups/Groups'
import type { Person } from './groups/MessagePayload'
import { Relationships } from './groups/Relationships'
import { Subscriptions } from './membership/Subscriptions'
import { Messaging } from './messaging/Messaging'
import { MessageNotices } from './push/MessageNotices'
import { Push } from './push/Push'
import type { RelaySettings } from './push/Relay'
import { Refusal } from './Refusal'
import { Repeats } from './Repeats'
import { Sockets } from './Sockets'
import type { Store } from './Store'
import { AppStore } from './store/AppStore'

export interface Settings {
  /** Tests want answers at once; people like them at a human pace. */
  isHurried: boolean
  /** Where people reach the app, if that is by another name than those of this machine. */
  address?: string | undefined
  /** Where files are kept; without one they are temporary. */
  folder?: string
  /** Shared with the app, which can't upload without it; see .env.development. */
  uploadPassphrase?: string | undefined
  /** The servers that help two browsers in a call through their home routers. */
  iceServers?: RTCIceServer[]
  /** Without it, phones are told of messages while the app is open somewhere, and not after that. */
  relay?: RelaySettings
}

/** What the parts of the back end share. Each part registers its own routes; see createApp.ts. */
export class Backend {
  readonly repeats: Repeats
  readonly sockets: Sockets
  readonly accounts: Accounts
  readonly files: Files
  readonly messaging: Messaging
  readonly groups: Groups
  readonly groupMessages: GroupMessages
  readonly relationships: Relationships
  readonly appStore: AppStore
  readonly subscriptions: Subscriptions
  readonly credits: Credits
  readonly push: Push
  readonly messageNotices: MessageNotices
  /** Begins a story in a group, at its host's cost, or says why it can't. The games take care of it. */
  offerGame: (host: Person, parent: Group, origin: string) => Shortage | undefined = () => undefined

  /** Makes or looks up what somebody has wished for elsewhere than in the chat. The assistant takes care of it. */
  fulfilWish: (group: Group, asker: Person, wish: Wish, language: Language) => void = () => {}

  constructor(
    readonly app: FastifyInstance,
    readonly store: Store,
    readonly settings: Settings,
  ) {
    this.repeats = new Repeats(store)
    this.sockets = new Sockets(app, settings.address)
    this.accounts = new Accounts(store)
    this.files = new Files(store, this.accounts, settings.folder)
    this.messaging = new Messaging(store)
    this.groups = new Groups(store, this.messaging)
    this.groupMessages = new GroupMessages(this.messaging, this.groups, this.accounts)
    this.relationships = new Relationships(store)
    this.appStore = new AppStore(store, settings)
    this.subscriptions = new Subscriptions(store, this.appStore)
    this.credits = new Credits(store, this.subscriptions)
    const relay = settings.relay ?? { addresses: [], contact: '' }
    this.push = new Push(store, relay, this.accounts, this.messaging)
    this.messageNotices = new MessageNotices(
      this.push,
      this.groups,
      this.groupMessages,
      this.messaging,
      this.relationships,
    )
  }

  /** Undefined when nobody valid sent it. */
  personOf(request: FastifyRequest): Account | undefined {
    return this.accounts.byToken(tokenOf(request))
  }

  /** The sign-in behind the request. */
  sessionOf(request: FastifyRequest): string {
    return this.accounts.sessionOf(tokenOf(request))
  }

  /** Whoever sent the request; answers 401 in the route's place when nobody valid did. */
  userOf(request: FastifyRequest): Account {
    const account = this.personOf(request)
    if (!account) throw new Refusal(401, 'Your session has expired. Please sign in again.')
    return account
  }

  /** Where whoever asks reaches the app. Messages carry whole addresses: people open them in other browsers. */
  originOf({ host, hostname, protocol }: FastifyRequest): string {
    const address = this.settings.address && new URL(this.settings.address)
    // What serves https there may ask here without it.
    const isThere = address && address.hostname === hostname.toLowerCase()
    return `${isThere ? address.protocol : `${protocol}:`}//${host}`
  }
}

const tokenOf = (request: FastifyRequest) => request.headers.authorization?.replace(/^Bearer /, '') ?? ''

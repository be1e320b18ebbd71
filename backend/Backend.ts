import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { Account } from './accounts/Accounts'
import { Accounts } from './accounts/Accounts'
import type { Store } from './Store'

export interface Settings {
  /** Tests want answers at once; people like them at a human pace. */
  isHurried: boolean
}

/** What the parts of the back end share. Each part registers its own routes; see createApp.ts. */
export class Backend {
  readonly accounts: Accounts

  constructor(
    readonly app: FastifyInstance,
    readonly store: Store,
    readonly settings: Settings,
  ) {
    this.accounts = new Accounts(store)
  }

  /** Whoever sent the request; answers 401 in the route's place when nobody valid did. */
  userOf(request: FastifyRequest): Account {
    const account = this.accounts.byToken(request.headers.authorization?.replace(/^Bearer /, '') ?? '')
    if (!account) throw new Refusal(401, 'Your session has expired. Please sign in again.')
    return account
  }
}

/** Thrown anywhere in a route to answer with a status and a text for the person at the phone. */
export class Refusal extends Error {
  constructor(
    readonly statusCode: number,
    message: string,
  ) {
    super(message)
  }
}

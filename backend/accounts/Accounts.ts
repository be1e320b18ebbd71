import { createHash, randomBytes, randomInt, scryptSync, timingSafeEqual } from 'node:crypto'
import type { Store } from '../Store'

export interface Account {
  /** Ten digits, for everybody: ids of one length are never part of one another. */
  id: string
  email: string
  /** As it was typed, with its country. */
  phone?: string
  username: string
  passwordHash: string
  avatarUrl: string
  createdAt: string
  /** "yyyy-MM-dd" */
  birthDate?: string
  gender?: string
  language: string
  timezone: string
}

const lifetime = 30 * 24 * 3600 * 1000

export class Accounts {
  private readonly accounts
  private readonly sessions

  constructor(store: Store) {
    this.accounts = store.collection<Account>('accounts')
    this.sessions = store.collection<{ userId: string; expiresAt: number }>('sessions')
    for (const [id, { expiresAt }] of this.sessions.entries()) {
      if (expiresAt <= Date.now()) this.sessions.delete(id)
    }
  }

  all(): Account[] {
    return this.accounts.all()
  }

  byId(id: string): Account | undefined {
    return this.accounts.get(id)
  }

  byEmail(email: string): Account | undefined {
    const wanted = email.trim().toLowerCase()
    return this.all().find((account) => account.email === wanted)
  }

  /** However it is written, with its country or without. */
  byPhone(number: string): Account | undefined {
    const wanted = digitsOf(number)
    if (wanted.length < 7) return undefined
    return this.all().find(({ phone }) => {
      const digits = digitsOf(phone ?? '')
      return digits.length >= 7 && (digits.endsWith(wanted) || wanted.endsWith(digits))
    })
  }

  byToken(token: string): Account | undefined {
    const session = this.sessions.get(fingerprint(token))
    return session && session.expiresAt > Date.now() ? this.byId(session.userId) : undefined
  }

  /** What can be kept of the sign-in that brought this token. */
  sessionOf(token: string): string {
    return fingerprint(token)
  }

  isSignedIn(session: string): boolean {
    return (this.sessions.get(session)?.expiresAt ?? 0) > Date.now()
  }

  create(email: string, password: string, details: Partial<Account> = {}): Account {
    const account: Account = {
      id: this.newId(),
      email: email.trim().toLowerCase(),
      username: email.split('@')[0]!,
      passwordHash: hash(password),
      avatarUrl: '',
      createdAt: new Date().toISOString(),
      language: 'en',
      timezone: 'UTC',
      ...details,
    }
    this.save(account)
    return account
  }

  save(account: Account): void {
    this.accounts.put(account.id, account)
  }

  setPassword(account: Account, password: string): void {
    this.save({ ...account, passwordHash: hash(password) })
    this.signOutEverywhere(account.id)
  }

  isPassword(account: Account, password: string): boolean {
    const [salt, wanted] = account.passwordHash.split(':') as [string, string]
    return timingSafeEqual(Buffer.from(hash(password, salt)), Buffer.from(`${salt}:${wanted}`))
  }

  /** A new bearer token. */
  signIn(account: Account): string {
    const token = randomBytes(24).toString('base64url')
    this.sessions.put(fingerprint(token), { userId: account.id, expiresAt: Date.now() + lifetime })
    return token
  }

  signOutEverywhere(userId: string): void {
    for (const [id, session] of this.sessions.entries()) {
      if (session.userId === userId) this.sessions.delete(id)
    }
  }

  delete(id: string): void {
    this.signOutEverywhere(id)
    this.accounts.delete(id)
  }

  private newId(): string {
    const id = String(randomInt(1_000_000_000, 9_999_999_999))
    return this.byId(id) ? this.newId() : id
  }
}

const digitsOf = (number: string) => number.replace(/\D/g, '')

/** What is kept of a token: enough to know it again, not enough to use it. */
const fingerprint = (token: string) => createHash('sha256').update(token).digest('hex')

function hash(password: string, salt = randomBytes(12).toString('hex')): string {
  return `${salt}:${scryptSync(password, salt, 32).toString('hex')}`
}

import { randomBytes, randomInt, scryptSync, timingSafeEqual } from 'node:crypto'
import { isSamePhoneNumber, normalizePhoneNumber } from '../../src/core/format/phoneNumber'
import { defaultUserAvatarUrl } from '../groups/drawDefaultUserAvatar'
import { HttpError } from '../HttpError'
import type { Store } from '../Store'
import { sha256Hex } from '../sha256Hex'

export interface Account {
  /** Always ten digits, so that no id can be part of another one. */
  id: string
  email: string
  /** With country code, as the user typed it. */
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

const dayMs = 24 * 3600 * 1000
/** Long, because sessions aren't renewed: they end in the middle of what the user is doing, even with daily use. */
const sessionTtlMs = 400 * dayMs

export class Accounts {
  private readonly accounts
  private readonly sessions
  /** Time of the deletion, by hash of the email address. */
  private readonly recentDeletions
  private readonly passwordListeners = new Set<(userId: string) => void>()
  private readonly profileListeners = new Set<(userId: string) => void>()

  constructor(store: Store) {
    this.accounts = store.collection<Account>('accounts')
    this.sessions = store.collection<{ userId: string; expiresAt: number }>('sessions')
    this.recentDeletions = store.collection<number>('accounts.left')
    for (const [emailHash, time] of this.recentDeletions.entries())
      if (time < Date.now() - dayMs) this.recentDeletions.delete(emailHash)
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
    const normalizedEmail = email.trim().toLowerCase()
    return this.all().find((account) => account.email === normalizedEmail)
  }

  /** Ignores formatting and a missing country code. */
  byPhone(number: string): Account | undefined {
    const normalizedNumber = normalizePhoneNumber(number)
    return this.all().find(
      ({ phone }) => phone && isSamePhoneNumber(normalizePhoneNumber(phone), normalizedNumber),
    )
  }

  byToken(token: string): Account | undefined {
    const session = this.sessions.get(sha256Hex(token))
    return session && session.expiresAt > Date.now() ? this.byId(session.userId) : undefined
  }

  /** Hash of the token, which is safe to store. */
  sessionIdOf(token: string): string {
    return sha256Hex(token)
  }

  isSignedIn(sessionId: string): boolean {
    return (this.sessions.get(sessionId)?.expiresAt ?? 0) > Date.now()
  }

  /**
   * Throws if an account with this email address was deleted in the last 24 hours. Otherwise, users could get the free
   * credits again and again.
   */
  assertCanSignUp(email: string): void {
    if ((this.recentDeletions.get(sha256Hex(email.trim().toLowerCase())) ?? 0) < Date.now() - dayMs) return
    throw new HttpError(
      403,
      'You recently deleted your account. Please wait 24 hours before signing up again.',
    )
  }

  create(email: string, password: string, details: Partial<Account> = {}): Account {
    const id = details.id ?? this.newId()
    const account: Account = {
      id,
      email: email.trim().toLowerCase(),
      username: email.split('@')[0]!,
      passwordHash: hashPassword(password),
      avatarUrl: defaultUserAvatarUrl(id),
      createdAt: new Date().toISOString(),
      language: 'en',
      timezone: 'UTC',
      ...details,
    }
    this.save(account)
    return account
  }

  save(account: Account): void {
    const previous = this.byId(account.id)
    this.accounts.put(account.id, account)
    const hasProfileChanged =
      previous !== undefined &&
      (previous.username !== account.username || previous.avatarUrl !== account.avatarUrl)
    if (!hasProfileChanged) return
    for (const listener of this.profileListeners) listener(account.id)
  }

  /** For code that stores copies of usernames or avatar URLs. */
  onProfileChange(listener: (userId: string) => void): void {
    this.profileListeners.add(listener)
  }

  /** For services with their own sessions, which have to end as well. */
  onPasswordChange(listener: (userId: string) => void): void {
    this.passwordListeners.add(listener)
  }

  setPassword(account: Account, password: string): void {
    this.save({ ...account, passwordHash: hashPassword(password) })
    this.signOutEverywhere(account.id)
    for (const listener of this.passwordListeners) listener(account.id)
  }

  verifyPassword(account: Account, password: string): boolean {
    const [salt, expectedHash] = account.passwordHash.split(':') as [string, string]
    return timingSafeEqual(Buffer.from(hashPassword(password, salt)), Buffer.from(`${salt}:${expectedHash}`))
  }

  /** Returns a new bearer token. Ends the session on the user's previous phone, which also stops its notifications. */
  signIn(account: Account): string {
    this.signOutEverywhere(account.id)
    const token = randomBytes(24).toString('base64url')
    this.sessions.put(sha256Hex(token), { userId: account.id, expiresAt: Date.now() + sessionTtlMs })
    return token
  }

  signOut(sessionId: string): void {
    this.sessions.delete(sessionId)
  }

  signOutEverywhere(userId: string): void {
    for (const [id, session] of this.sessions.entries()) {
      if (session.userId === userId) this.sessions.delete(id)
    }
  }

  delete({ id, email }: Account): void {
    this.signOutEverywhere(id)
    this.accounts.delete(id)
    this.recentDeletions.put(sha256Hex(email), Date.now())
  }

  private newId(): string {
    const id = String(randomInt(1_000_000_000, 9_999_999_999))
    return this.byId(id) ? this.newId() : id
  }
}

function hashPassword(password: string, salt = randomBytes(12).toString('hex')): string {
  return `${salt}:${scryptSync(password, salt, 32).toString('hex')}`
}

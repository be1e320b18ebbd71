import { randomInt, randomUUID } from 'node:crypto'
import type { Accounts } from '../accounts/Accounts'
import type { Credits } from '../credits/Credits'
import type { Collection, Store } from '../Store'

interface Invitation {
  inviterId: string
  at: string
  /** Earned by the inviter. */
  credits: number
}

/** Credits that a user earned with one new user. */
interface Reward {
  friendId: string
  earnedAt: string
  /** 1 for users they have invited, 2 for users invited by those. */
  layer: 1 | 2
  credits: number
}

export const creditsByReferralLevel = { 1: 50, 2: 10 }
/** Bonus for the friend with this number. */
export const bonusByFriendCount: Record<number, number> = { 2: 50, 5: 150, 10: 500 }
export const maxInvitedFriends = 30
const daysToClaim = 30
/** Without letters and digits that look alike. */
const codeAlphabet = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'

/** Who invited whom, and the credits they earned with that. */
export class Referrals {
  /** By id of the inviter. */
  private readonly codes: Collection<string>
  /** By id of the invited user, because each user can accept only one. Deleted users are replaced by random ids. */
  private readonly invitations: Collection<Invitation>

  constructor(
    store: Store,
    private readonly accounts: Accounts,
    private readonly credits: Credits,
  ) {
    this.codes = store.collection('invitationCodes')
    this.invitations = store.collection('invitations')
  }

  codeOf(userId: string): string {
    const existingCode = this.codes.get(userId)
    if (existingCode) return existingCode
    const code = Array.from({ length: 6 }, () => codeAlphabet[randomInt(codeAlphabet.length)]).join('')
    if (this.ownerOf(code)) return this.codeOf(userId)
    this.codes.put(userId, code)
    return code
  }

  /** Ignores case and surrounding spaces. */
  ownerOf(code: string): string | undefined {
    const normalizedCode = code.trim().toUpperCase()
    return this.codes.entries().find(([, otherCode]) => otherCode === normalizedCode)?.[0]
  }

  /** Whether the user can still redeem an invitation code, and until when. */
  redemptionStatusOf(userId: string): { status: 'claimable' | 'claimed' | 'overdue'; lastDay: string } {
    const joinedAt = Date.parse(this.accounts.byId(userId)!.createdAt)
    const deadline = new Date(joinedAt + daysToClaim * 24 * 3600 * 1000)
    const status = deadline.getTime() > Date.now() ? 'claimable' : 'overdue'
    return {
      status: this.invitations.get(userId) ? 'claimed' : status,
      lastDay: deadline.toISOString().slice(0, 10),
    }
  }

  /**
   * Gives both users their credits. Returns false if either of them can't take part, or if the user invited the
   * inviter.
   */
  redeem(userId: string, inviterId: string): boolean {
    const count = this.invitedFriendCount(inviterId) + 1
    const isCircular = this.inviterChain(inviterId).includes(userId)
    if (count > maxInvitedFriends || isCircular || this.redemptionStatusOf(userId).status !== 'claimable')
      return false

    const earned = creditsByReferralLevel[1] + (bonusByFriendCount[count] ?? 0)
    this.invitations.put(userId, { inviterId, at: new Date().toISOString(), credits: earned })
    this.credits.addPermanentCredits(userId, 'A friend’s invitation', creditsByReferralLevel[1])
    this.credits.addPermanentCredits(inviterId, '{1} joined', earned, userId)
    const [, indirectInviter] = this.inviterChain(inviterId)
    if (indirectInviter)
      this.credits.addPermanentCredits(indirectInviter, '{1} joined', creditsByReferralLevel[2], userId)
    return true
  }

  invitedFriendCount(userId: string): number {
    return this.rewardsOf(userId).filter(({ layer }) => layer === 1).length
  }

  /** Anonymizes the user's invitations, so that other users keep their credits and friend counts. */
  anonymizeUser(userId: string): void {
    const anonymousId = randomUUID()
    const invitation = this.invitations.get(userId)
    this.invitations.delete(userId)
    if (invitation) this.invitations.put(anonymousId, invitation)
    for (const [friendId, otherInvitation] of this.invitations.entries()) {
      if (otherInvitation.inviterId === userId)
        this.invitations.put(friendId, { ...otherInvitation, inviterId: anonymousId })
    }
    this.codes.delete(userId)
  }

  /** Newest first. */
  rewardsOf(userId: string): Reward[] {
    return this.invitations
      .entries()
      .flatMap(([friendId, { inviterId, at, credits }]): Reward[] => {
        if (inviterId === userId) return [{ friendId, earnedAt: at, layer: 1, credits }]
        const invitationOfInviter = this.invitations.get(inviterId)
        // Users whom the friend had invited before don't count.
        return invitationOfInviter?.inviterId === userId && invitationOfInviter.at <= at
          ? [{ friendId, earnedAt: at, layer: 2, credits: creditsByReferralLevel[2] }]
          : []
      })
      .reverse()
      .sort((one, other) => other.earnedAt.localeCompare(one.earnedAt))
  }

  /** The user, their inviter, that user's inviter and so on, up to the first deleted account. */
  private inviterChain(userId: string): string[] {
    const inviter = this.invitations.get(userId)?.inviterId
    return inviter && this.accounts.byId(inviter) ? [userId, ...this.inviterChain(inviter)] : [userId]
  }
}

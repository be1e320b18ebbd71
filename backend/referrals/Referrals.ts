import { randomInt, randomUUID } from 'node:crypto'
import type { Accounts } from '../accounts/Accounts'
import type { Credits } from '../credits/Credits'
import type { Collection, Store } from '../Store'

/** How somebody came by a friend's code. */
interface Invitation {
  inviterId: string
  at: string
  /** What it brought the friend. */
  credits: number
}

/** What one new friend brought a person. */
interface Reward {
  friendId: string
  earnedAt: string
  /** 1 for one's own friend, 2 for a friend's. */
  layer: 1 | 2
  credits: number
}

export const creditsByLayer = { 1: 50, 2: 10 }
/** What comes on top with so many friends. */
export const bonusByFriendCount: Record<number, number> = { 2: 50, 5: 150, 10: 500 }
export const maxFriends = 30
const daysToClaim = 30
/** Without letters and figures that look alike. */
const codeAlphabet = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'

/** Who invited whom, and what it earned them. */
export class Referrals {
  /** By the person who hands it out. */
  private readonly codes: Collection<string>
  /** By the person who was invited: that happens once. Whoever has left is in it under a name that says nothing. */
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
    const known = this.codes.get(userId)
    if (known) return known
    const code = Array.from({ length: 6 }, () => codeAlphabet[randomInt(codeAlphabet.length)]).join('')
    if (this.ownerOf(code)) return this.codeOf(userId)
    this.codes.put(userId, code)
    return code
  }

  /** However the code is written. */
  ownerOf(code: string): string | undefined {
    const wanted = code.trim().toUpperCase()
    return this.codes.entries().find(([, other]) => other === wanted)?.[0]
  }

  /** Whether this person may still redeem a friend's code, and until when. */
  claimStatusOf(userId: string): { status: 'claimable' | 'claimed' | 'overdue'; lastDay: string } {
    const joined = Date.parse(this.accounts.byId(userId)!.createdAt)
    const end = new Date(joined + daysToClaim * 24 * 3600 * 1000)
    const status = end.getTime() > Date.now() ? 'claimable' : 'overdue'
    return {
      status: this.invitations.get(userId) ? 'claimed' : status,
      lastDay: end.toISOString().slice(0, 10),
    }
  }

  /** Both sides get their credits. False when the one can't be the other's guest, or not any more. */
  redeem(userId: string, inviterId: string): boolean {
    const count = this.friendCount(inviterId) + 1
    const isInCircle = this.inviterChain(inviterId).includes(userId)
    if (count > maxFriends || isInCircle || this.claimStatusOf(userId).status !== 'claimable') return false

    const earned = creditsByLayer[1] + (bonusByFriendCount[count] ?? 0)
    this.invitations.put(userId, { inviterId, at: new Date().toISOString(), credits: earned })
    this.credits.deposit(userId, 'A friend’s invitation', creditsByLayer[1])
    this.credits.deposit(inviterId, '{1} joined', earned, userId)
    const [, first] = this.inviterChain(inviterId)
    if (first) this.credits.deposit(first, '{1} joined', creditsByLayer[2], userId)
    return true
  }

  friendCount(userId: string): number {
    return this.rewardsOf(userId).filter(({ layer }) => layer === 1).length
  }

  /** What others have earned with this person stays theirs, and counts. */
  removeUser(userId: string): void {
    const nobody = randomUUID()
    const own = this.invitations.get(userId)
    this.invitations.delete(userId)
    if (own) this.invitations.put(nobody, own)
    for (const [friendId, invitation] of this.invitations.entries()) {
      if (invitation.inviterId === userId)
        this.invitations.put(friendId, { ...invitation, inviterId: nobody })
    }
    this.codes.delete(userId)
  }

  /** Newest first. */
  rewardsOf(userId: string): Reward[] {
    return this.invitations
      .entries()
      .flatMap(([friendId, { inviterId, at, credits }]): Reward[] => {
        if (inviterId === userId) return [{ friendId, earnedAt: at, layer: 1, credits }]
        const inviters = this.invitations.get(inviterId)
        // Those who came before the friend did have brought nothing.
        return inviters?.inviterId === userId && inviters.at <= at
          ? [{ friendId, earnedAt: at, layer: 2, credits: creditsByLayer[2] }]
          : []
      })
      .reverse()
      .sort((one, other) => other.earnedAt.localeCompare(one.earnedAt))
  }

  /** The person, whoever invited them, and so on, as far as they still have an account. */
  private inviterChain(userId: string): string[] {
    const inviter = this.invitations.get(userId)?.inviterId
    return inviter && this.accounts.byId(inviter) ? [userId, ...this.inviterChain(inviter)] : [userId]
  }
}

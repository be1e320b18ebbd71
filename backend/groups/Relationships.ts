/*
 * Stores one record per owner, mapping other users' ids to a name and type, so relationships have
 * a direction: a row under A for B says nothing about B's view of A. Writes replace the owner's
 * whole record.
 */
import type { Collection, Store } from '../Store'

interface Relationship {
  remarkName: string
  type: number
}

/** Whom people know, and the names that they gave them. */
export class Relationships {
  private readonly contactsByUser: Collection<Record<string, Relationship>>

  constructor(store: Store) {
    this.contactsByUser = store.collection('relationships')
  }

  of(ownerId: string): [string, Relationship][] {
    return Object.entries(this.contactsByUser.get(ownerId) ?? {})
  }

  remarkNameFor(ownerId: string, userId: string): string | null {
    // An unnamed contact is stored with an empty string, which || turns into null.
    return this.contactsByUser.get(ownerId)?.[userId]?.remarkName || null
  }

  has(ownerId: string, userId: string): boolean {
    return this.contactsByUser.get(ownerId)?.[userId] !== undefined
  }

  /** Without a name the one given before stays. */
  set(ownerId: string, userId: string, remarkName: string): void {
    const rows = this.contactsByUser.get(ownerId) ?? {}
    const row = { type: 1, remarkName: remarkName || (rows[userId]?.remarkName ?? '') }
    this.contactsByUser.put(ownerId, { ...rows, [userId]: row })
  }

  removeUser(userId: string): void {
    this.contactsByUser.delete(userId)
    // The computed key takes userId's row out, so others is the owner's record without that
    // person.
    for (const [ownerId, { [userId]: row, ...others }] of this.contactsByUser.entries()) {
      if (row) this.contactsByUser.put(ownerId, others)
    }
  }
}

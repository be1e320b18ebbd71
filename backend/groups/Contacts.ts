/*
 * Keeps one record per owner, keyed by the contact's user id, so lookups for an owner are direct,
 * while removing a user has to go through the records of all owners.
 */
import type { Collection, Store } from '../Store'

interface Contact {
  remarkName: string
  type: number
}

/** Users' contacts, with the names they gave them. */
export class Contacts {
  private readonly contactsByUser: Collection<Record<string, Contact>>

  constructor(store: Store) {
    this.contactsByUser = store.collection('relationships')
  }

  ofUser(ownerId: string): [string, Contact][] {
    return Object.entries(this.contactsByUser.get(ownerId) ?? {})
  }

  remarkNameFor(ownerId: string, userId: string): string | null {
    // An empty name counts as none, so null doesn't prove that the user isn't a contact.
    return this.contactsByUser.get(ownerId)?.[userId]?.remarkName || null
  }

  has(ownerId: string, userId: string): boolean {
    return this.contactsByUser.get(ownerId)?.[userId] !== undefined
  }

  /** Adds or renames a contact. An empty name keeps the previous one. */
  addOrRename(ownerId: string, userId: string, remarkName: string): void {
    const contacts = this.contactsByUser.get(ownerId) ?? {}
    const contact = { type: 1, remarkName: remarkName || (contacts[userId]?.remarkName ?? '') }
    this.contactsByUser.put(ownerId, { ...contacts, [userId]: contact })
  }

  removeUser(userId: string): void {
    this.contactsByUser.delete(userId)
    // Splits the removed user's entry from the rest; only owners who had it are written again.
    for (const [ownerId, { [userId]: contact, ...others }] of this.contactsByUser.entries()) {
      if (contact) this.contactsByUser.put(ownerId, others)
    }
  }
}

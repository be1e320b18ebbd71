import type { Collection, Store } from '../Store'

interface Relationship {
  remarkName: string
  type: number
}

/** Whom people know, and the names that they gave them. */
export class Relationships {
  private readonly rows: Collection<Record<string, Relationship>>

  constructor(store: Store) {
    this.rows = store.collection('relationships')
  }

  of(ownerId: string): [string, Relationship][] {
    return Object.entries(this.rows.get(ownerId) ?? {})
  }

  remark(ownerId: string, userId: string): string | null {
    return this.rows.get(ownerId)?.[userId]?.remarkName || null
  }

  has(ownerId: string, userId: string): boolean {
    return this.rows.get(ownerId)?.[userId] !== undefined
  }

  /** Without a name the one given before stays. */
  set(ownerId: string, userId: string, remarkName: string): void {
    const rows = this.rows.get(ownerId) ?? {}
    const row = { type: 1, remarkName: remarkName || (rows[userId]?.remarkName ?? '') }
    this.rows.put(ownerId, { ...rows, [userId]: row })
  }

  forgetPerson(userId: string): void {
    this.rows.delete(userId)
    for (const [ownerId, { [userId]: row, ...others }] of this.rows.entries()) {
      if (row) this.rows.put(ownerId, others)
    }
  }
}

import { liveQuery } from 'dexie'
import { locator } from '../core/ServiceLocator'
import { DBManager } from './DBManager'
import { UserRelationship } from './UserRelationship'

const contactType = 1

export const UserRelationshipHelper = {
  async getAllNotess(ownerUserId: string): Promise<UserRelationship[]> {
    return locator.find(DBManager).collection(UserRelationship).where({ ownerUserId }).toArray()
  },

  async getNotes(ownerUserId: string, targetUserId: string): Promise<UserRelationship | undefined> {
    return locator.find(DBManager).collection(UserRelationship).get({ ownerUserId, targetUserId })
  },

  /** Stores the name that the owner gave the target. Adds the target to the owner's contacts if necessary. */
  async upsertNotes(notesName: string, ownerUserId: string, targetUserId: string): Promise<void> {
    const manager = locator.find(DBManager)
    await manager.transaction(UserRelationship, async (relationships) => {
      const stored = await relationships.get({ ownerUserId, targetUserId })
      await manager.addOrUpdate(
        new UserRelationship({
          ...stored,
          ownerUserId,
          targetUserId,
          notesName,
          relationship_type: contactType,
        }),
      )
    })
  },

  /**
   * Updates names and relationship types from a list of one owner's contacts. Keeps contacts that aren't in the list.
   */
  async upsertNotesAll(relationships: UserRelationship[]): Promise<void> {
    const ownerUserId = relationships[0]?.ownerUserId
    if (ownerUserId === undefined) return
    const manager = locator.find(DBManager)
    await manager.transaction(UserRelationship, async (table) => {
      const stored = new Map(
        (await table.where({ ownerUserId }).toArray()).map((relationship) => [
          relationship.targetUserId,
          relationship,
        ]),
      )
      await manager.addOrUpdateAll(
        relationships.map((relationship) => {
          const existing = stored.get(relationship.targetUserId)
          if (!existing) return relationship
          const { notesName, relationship_type } = relationship
          return Object.assign(existing, { notesName, relationship_type })
        }),
      )
    })
  },

  /**
   * Calls back once, as soon as the target is one of the owner's contacts. Resolves to an unsubscribe function, which
   * views have to call when they unmount.
   */
  async listenerUserNameChange(
    onContact: (relationship: UserRelationship) => void,
    ownerUserId: string,
    targetUserId: string,
  ): Promise<() => void> {
    const relationships = locator.find(DBManager).collection(UserRelationship)
    const subscription = liveQuery(() => relationships.get({ ownerUserId, targetUserId })).subscribe(
      (relationship) => {
        if (!relationship) return
        subscription.unsubscribe()
        onContact(relationship)
      },
    )
    return () => subscription.unsubscribe()
  },
}

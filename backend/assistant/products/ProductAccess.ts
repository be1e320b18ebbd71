import { parseJsonObject } from '../../../src/core/json/Codec'
import type { WireMessage } from '../../../src/platform/im/protocol'
import type { Backend } from '../../Backend'
import { assistantId, type Group, isMember } from '../../groups/Groups'
import { accountIdFromIm } from '../../messaging/imUserId'
import type { Collection } from '../../Store'
import type { ProgressStreams } from '../stream/ProgressStreams'

/**
 * Controls who can read a product: the group it was made for, and the groups that a reader has shared it with. Nobody
 * can while it is being made, because stopping the task refunds its credits.
 */
export class ProductAccess {
  /** Ids of the groups that each product was shared with. */
  private readonly sharedWithGroups: Collection<string[]>

  constructor(
    private readonly backend: Backend,
    private readonly progressStreams: ProgressStreams,
  ) {
    this.sharedWithGroups = backend.store.collection('assistant.shown')
    backend.messaging.onMessage((message) => this.grantAccessOnShare(message))
  }

  canRead(userId: string, productId: string): boolean {
    return this.groupWithAccess(userId, productId) !== undefined
  }

  /** The first of the user's groups that has access to the product. */
  groupWithAccess(userId: string, productId: string): Group | undefined {
    if (!this.progressStreams.isDone(productId)) return undefined
    const groupIds = [
      this.progressStreams.get(productId)?.groupId,
      ...(this.sharedWithGroups.get(productId) ?? []),
    ]
    return groupIds
      .map((id) => this.backend.groups.byId(id ?? ''))
      .find((group) => group !== undefined && isMember(group, userId))
  }

  /**
   * Gives a group access to a product that is shared there. Only if the sender can read it, because users without
   * access may know its id.
   */
  private grantAccessOnShare(message: WireMessage): void {
    const group = this.backend.groups.byImId(message.groupId)
    const { content, payload } = this.backend.groupMessages.parsePayload(message)
    const productId = parseJsonObject(content)?.conversation_id ?? payload?.shareUniqueId
    const senderId = accountIdFromIm(message.from)
    // Ignore the assistant, because users can make it repeat an id. Its own products are already linked to their group.
    if (!group || typeof productId !== 'string' || senderId === assistantId) return
    if (this.canRead(senderId, productId)) this.grantAccess(productId, group)
  }

  grantAccess(productId: string, { id }: Group): void {
    this.sharedWithGroups.put(productId, [...new Set([...(this.sharedWithGroups.get(productId) ?? []), id])])
  }
}

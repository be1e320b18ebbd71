import { parseJsonObject } from '../../../src/core/json/Codec'
import type { WireMessage } from '../../../src/platform/im/protocol'
import type { Backend } from '../../Backend'
import { assistantId, type Group, isMember } from '../../groups/Groups'
import { accountIdFromIm } from '../../messaging/imUserId'
import type { Collection } from '../../Store'
import type { ProgressStreams } from '../stream/ProgressStreams'

/**
 * Who may read what the assistant has made: the group it was made for, and those that one of its readers has shown it to.
 * Nobody may while it is being made, for whoever stops that has their credits back.
 */
export class ProductAccess {
  /** By the product's id, the back end's ids of the groups besides the first. */
  private readonly sharedWithGroups: Collection<string[]>

  constructor(
    private readonly backend: Backend,
    private readonly progressStreams: ProgressStreams,
  ) {
    this.sharedWithGroups = backend.store.collection('assistant.shown')
    backend.messaging.onMessage((message) => this.grantAccessOnShare(message))
  }

  canRead(personId: string, productId: string): boolean {
    return this.groupWithAccess(personId, productId) !== undefined
  }

  /** The first of this person's groups in which the product can be seen. */
  groupWithAccess(personId: string, productId: string): Group | undefined {
    if (!this.progressStreams.isDone(productId)) return undefined
    const groupIds = [
      this.progressStreams.get(productId)?.groupId,
      ...(this.sharedWithGroups.get(productId) ?? []),
    ]
    return groupIds
      .map((id) => this.backend.groups.byId(id ?? ''))
      .find((group) => group !== undefined && isMember(group, personId))
  }

  /** Naming a product shows it to nobody: whoever sends it has to be a reader. */
  private grantAccessOnShare(message: WireMessage): void {
    const group = this.backend.groups.byImId(message.groupId)
    const { content, payload } = this.backend.groupMessages.parsePayload(message)
    const named = parseJsonObject(content)?.conversation_id ?? payload?.shareUniqueId
    const senderId = accountIdFromIm(message.from)
    // The assistant says what it is told to, and where it delivers is known.
    if (!group || typeof named !== 'string' || senderId === assistantId) return
    if (this.canRead(senderId, named)) this.grantAccess(named, group)
  }

  grantAccess(productId: string, { id }: Group): void {
    this.sharedWithGroups.put(productId, [...new Set([...(this.sharedWithGroups.get(productId) ?? []), id])])
  }
}

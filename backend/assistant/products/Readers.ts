import { objectIn } from '../../../src/core/json/Codec'
import type { WireMessage } from '../../../src/platform/im/protocol'
import type { Backend } from '../../Backend'
import { assistantId, type Group, isMember } from '../../groups/Groups'
import { accountId } from '../../messaging/credentials'
import type { Collection } from '../../Store'
import type { Works } from '../stream/Works'

/**
 * Who may read what the assistant has made: the group it was made for, and those that one of its readers has shown it to.
 * Nobody may while it is being made, for whoever stops that has their credits back.
 */
export class Readers {
  /** By the product's id, the back end's ids of the groups besides the first. */
  private readonly shown: Collection<string[]>

  constructor(
    private readonly backend: Backend,
    private readonly works: Works,
  ) {
    this.shown = backend.store.collection('assistant.shown')
    backend.messaging.onMessage((message) => this.follow(message))
  }

  mayRead(personId: string, productId: string): boolean {
    return this.groupOf(personId, productId) !== undefined
  }

  /** The first of this person's groups in which the product can be seen. */
  groupOf(personId: string, productId: string): Group | undefined {
    if (!this.works.isOver(productId)) return undefined
    const groupIds = [this.works.get(productId)?.groupId, ...(this.shown.get(productId) ?? [])]
    return groupIds
      .map((id) => this.backend.groups.byId(id ?? ''))
      .find((group) => group !== undefined && isMember(group, personId))
  }

  /** Naming a product shows it to nobody: whoever sends it has to be a reader. */
  private follow(message: WireMessage): void {
    const group = this.backend.groups.byIm(message.groupId)
    const { content, payload } = this.backend.groupMessages.read(message)
    const named = objectIn(content)?.conversation_id ?? payload?.shareUniqueId
    const senderId = accountId(message.from)
    // The assistant says what it is told to, and where it delivers is known.
    if (!group || typeof named !== 'string' || senderId === assistantId) return
    if (this.mayRead(senderId, named)) this.show(named, group)
  }

  show(productId: string, { id }: Group): void {
    this.shown.put(productId, [...new Set([...(this.shown.get(productId) ?? []), id])])
  }
}

/** A group has another name, which its `GroupChat` has already, or other members. */
export class GroupInfoEvent {
  readonly nameChanged: boolean = false
  readonly newName: string = ''
  /** The messaging service's id of the group; without it, any may be meant. */
  readonly conversationId?: string
  /** Somebody joined, or was removed. */
  readonly refreshMembers: boolean = false
  readonly memberLeft: boolean = false

  constructor(change: Partial<GroupInfoEvent>) {
    Object.assign(this, change)
  }
}

/** A group's members or name have changed. Its `GroupChat` already has the new name. */
export class GroupInfoEvent {
  readonly nameChanged: boolean = false
  readonly newName: string = ''
  /** The messaging service's id of the group. If missing, any group may have changed. */
  readonly conversationId?: string
  /** A member joined or was removed. */
  readonly refreshMembers: boolean = false
  readonly memberLeft: boolean = false

  constructor(change: Partial<GroupInfoEvent>) {
    Object.assign(this, change)
  }
}

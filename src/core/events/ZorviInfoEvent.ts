/** The assistant has another name or picture in one group. */
export class ZorviInfoEvent {
  /** The messaging service's id of the group. */
  readonly conversationId: string = ''
  readonly isNicknameChanged: boolean = false
  readonly nickname: string = ''
  readonly avatarUrl?: string
  /** The picture just picked on this phone, as a local file. */
  readonly localAvatarPath?: string

  constructor(change: Partial<ZorviInfoEvent>) {
    Object.assign(this, change)
  }
}

/** The assistant's name or avatar has changed in one group. */
export class ZorviInfoEvent {
  /** The messaging service's id of the group. */
  readonly conversationId: string = ''
  readonly isNicknameChanged: boolean = false
  readonly nickname: string = ''
  readonly avatarUrl?: string
  /** Local file id of the image that was just picked on this phone. */
  readonly localAvatarPath?: string

  constructor(change: Partial<ZorviInfoEvent>) {
    Object.assign(this, change)
  }
}

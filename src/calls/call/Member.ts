import { makeObservable, observable } from 'mobx'

export class Member {
  /** Empty until it has been loaded. */
  username = ''
  avatarUrl = ''
  isSpeaking = false

  constructor(
    /** The member's id in the voice service. */
    readonly rtcUserId: number,
  ) {
    makeObservable(this, { username: observable, avatarUrl: observable, isSpeaking: observable })
  }
}

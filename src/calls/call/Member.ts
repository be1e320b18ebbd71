import { makeObservable, observable } from 'mobx'

/** Somebody in a call. */
export class Member {
  /** Empty until the back end has said who it is. */
  username = ''
  avatarUrl = ''
  isSpeaking = false

  constructor(
    /** As the voice service knows the person. */
    readonly rtcUserId: number,
  ) {
    makeObservable(this, { username: observable, avatarUrl: observable, isSpeaking: observable })
  }
}

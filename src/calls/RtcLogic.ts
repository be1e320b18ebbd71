import { makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import { session } from '../core/Session'
import { getFeatureAccess } from '../model/person/ownCalls'

/** The voice calls of the user's groups. */
export class RtcLogic {
  /** The account may use them. */
  audioChatEnabled = false

  constructor() {
    makeObservable(this, { audioChatEnabled: observable })
  }

  onReady(): void {
    void this.getFeatureAccess()
  }

  async getFeatureAccess(): Promise<void> {
    const { answer } = await ask(getFeatureAccess, {})
    runInAction(() => {
      this.audioChatEnabled =
        answer?.features?.some(({ feature_code }) => feature_code === 'audio_chat') ?? false
    })
  }
}

session.owns(RtcLogic)

import { makeObservable, observable, runInAction } from 'mobx'
import { ApiProvider } from '../core/ApiProvider'
import { JsonFields } from '../core/json/JsonFields'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'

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
    const { status, body } = await locator.find(ApiProvider).get('/api/feature/access')
    const features = status === 200 ? new JsonFields(body).list('features') : undefined
    runInAction(() => {
      this.audioChatEnabled =
        features?.some((feature) => new JsonFields(feature).text('feature_code') === 'audio_chat') ?? false
    })
  }
}

session.owns(RtcLogic)

import { inAppLogUtil } from './inAppLogUtil'
import { locator } from './ServiceLocator'
import { StorageService } from './StorageService'

export interface Release {
  /** The account itself goes: so does everything that this phone keeps of it. */
  deleteAccount: boolean
}

type Controller = Parameters<typeof locator.delete>[0]

/**
 * What has to end when somebody signs out. The features say it themselves, beside the class concerned, so that a
 * sign-out loads none of them.
 */
class Session {
  /** Puts the sign-in page in place of all others. `hasExpired` when the user didn't ask for it. */
  openSignIn: (reason?: { hasExpired: boolean }) => void = () => {}
  /** Somebody has signed in: once that is on the disk, the main tab page takes the place of all others. */
  openHome: () => Promise<void> | void = () => {}
  /** Somebody is about to sign in: the main tab page's code comes meanwhile. */
  prepareHome: () => void = () => {}
  /** Takes everything of a deleted account from this phone. */
  erasePhone: (userId: string) => Promise<void> = async () => {}
  /** Tells the back end that this phone gets no more messages of the user; still with the user's authorization. */
  withdrawPushToken: (authorization: string) => void = () => {}
  /** Settled once nothing of the last session runs any more. Await it before you connect anew. */
  released: Promise<unknown> = Promise.resolve()

  private readonly controllers = new Set<Controller>()
  private readonly steps = new Set<(release: Release) => Promise<void> | void>()

  /** The registered instance of this class is removed from the service locator at sign-out. */
  owns(controller: Controller): void {
    this.controllers.add(controller)
  }

  /** Runs at every release. Make the old connection impossible to find before you await anything. */
  onRelease(step: (release: Release) => Promise<void> | void): void {
    this.steps.add(step)
  }

  removeControllers(): void {
    for (const controller of this.controllers) locator.delete(controller)
  }

  /** The one clean-up for every kind of sign-out: credentials of the outside services, connections, marks. */
  release({ deleteAccount }: Release = { deleteAccount: false }): Promise<unknown> {
    const storage = locator.find(StorageService)
    storage.removeAppKey()
    storage.removeAgoraInfo()
    storage.removeThirdSDKData()
    storage.storage.set('home_latest_templates_id', '')
    this.released = Promise.all([...this.steps].map((step) => this.run(step, { deleteAccount })))
    return this.released
  }

  private async run(step: (release: Release) => Promise<void> | void, release: Release): Promise<void> {
    try {
      await step(release)
    } catch (error) {
      inAppLogUtil.logError(`A step of the sign-out has failed: ${error}`)
    }
  }
}

export const session = new Session()

import { inAppLogUtil } from './inAppLogUtil'
import { locator } from './ServiceLocator'
import { StorageService } from './StorageService'

export interface SignOutOptions {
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
  openSignInPage: (reason?: { hasExpired: boolean }) => void = () => {}
  /** Somebody has signed in: once that is on the disk, the main tab page takes the place of all others. */
  openHomePage: () => Promise<void> | void = () => {}
  /** Somebody is about to sign in: the main tab page's code comes meanwhile. */
  preloadHomePage: () => void = () => {}
  /** Takes everything of a deleted account from this phone. */
  eraseLocalData: (userId: string) => Promise<void> = async () => {}
  /** Tells the back end that this phone gets no more messages of the user; still with the user's authorization. */
  unregisterPushToken: (authorization: string) => void = () => {}
  /** Settled once nothing of the last session runs any more. Await it before you connect anew. */
  signOutCleanup: Promise<unknown> = Promise.resolve()

  private readonly controllers = new Set<Controller>()
  private readonly signOutSteps = new Set<(release: SignOutOptions) => Promise<void> | void>()

  /** The registered instance of this class is removed from the service locator at sign-out. */
  removeOnSignOut(controller: Controller): void {
    this.controllers.add(controller)
  }

  /** Runs at every release. Make the old connection impossible to find before you await anything. */
  onSignOut(step: (release: SignOutOptions) => Promise<void> | void): void {
    this.signOutSteps.add(step)
  }

  removeControllers(): void {
    for (const controller of this.controllers) locator.delete(controller)
  }

  /** The one clean-up for every kind of sign-out: credentials of the outside services, connections, marks. */
  cleanUpSession({ deleteAccount }: SignOutOptions = { deleteAccount: false }): Promise<unknown> {
    const storage = locator.find(StorageService)
    storage.removeAppKey()
    storage.removeAgoraInfo()
    storage.removeThirdSDKData()
    storage.storage.set('home_latest_templates_id', '')
    this.signOutCleanup = Promise.all(
      [...this.signOutSteps].map((step) => this.runSignOutStep(step, { deleteAccount })),
    )
    return this.signOutCleanup
  }

  private async runSignOutStep(
    step: (release: SignOutOptions) => Promise<void> | void,
    release: SignOutOptions,
  ): Promise<void> {
    try {
      await step(release)
    } catch (error) {
      inAppLogUtil.logError(`A step of the sign-out has failed: ${error}`)
    }
  }
}

export const session = new Session()

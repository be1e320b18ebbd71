import { inAppLogUtil } from './inAppLogUtil'
import { locator } from './ServiceLocator'
import { StorageService } from './StorageService'

export interface SignOutOptions {
  /**
   * Also deletes what this phone has stored for the user: after the account was deleted, or when a developer switches
   * the back end.
   */
  deleteAccount: boolean
}

type Controller = Parameters<typeof locator.delete>[0]

/**
 * Sign-out cleanup. Features register their own steps, so that signing out doesn't load their code.
 * `app/session/connectSessionLifecycle` sets the functions below.
 */
class SessionLifecycle {
  /** Replaces all pages. `hasExpired` is true if the user didn't ask to sign out. */
  openSignInPage: (reason?: { hasExpired: boolean }) => void = () => {}
  /** Replaces all pages after sign-in, once the login has been saved. */
  openHomePage: () => Promise<void> | void = () => {}
  /** Loads the home page's code while the user is still signing in. */
  preloadHomePage: () => void = () => {}
  /** Deletes everything that this phone has stored for a deleted account. */
  deleteLocalUserDataAndReload: (userId: string) => Promise<void> = async () => {}
  /** Stops push notifications to this phone. Needs the authorization of the user who is signing out. */
  unregisterPushToken: (authorization: string) => void = () => {}
  /** Resolves when all sign-out steps have finished. Await it before connecting again. */
  signOutCleanup: Promise<unknown> = Promise.resolve()

  private readonly controllers = new Set<Controller>()
  private readonly signOutSteps = new Set<(options: SignOutOptions) => Promise<void> | void>()

  /** Removes the instance of this class from the service locator at sign-out. */
  removeOnSignOut(controller: Controller): void {
    this.controllers.add(controller)
  }

  /** Registers a step for every sign-out. A step must make the old connection unavailable before its first `await`. */
  onSignOut(step: (options: SignOutOptions) => Promise<void> | void): void {
    this.signOutSteps.add(step)
  }

  removeControllers(): void {
    for (const controller of this.controllers) locator.delete(controller)
  }

  /** Runs at every kind of sign-out: clears the outside services' credentials and runs the registered steps. */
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
    step: (options: SignOutOptions) => Promise<void> | void,
    options: SignOutOptions,
  ): Promise<void> {
    try {
      await step(options)
    } catch (error) {
      inAppLogUtil.logError(`A sign-out step failed: ${error}`)
    }
  }
}

export const sessionLifecycle = new SessionLifecycle()

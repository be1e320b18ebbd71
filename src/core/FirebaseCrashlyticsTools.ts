import { type CrashReporter, createCrashReporter } from '../platform/crashes/CrashReporter'
import { locator } from './ServiceLocator'
import { StorageService } from './StorageService'

/** Sends each distinct error once, with the signed-in user. Does nothing if no crash reporting is set up. */
class CrashTools {
  private readonly reportedErrors = new Set<string>()
  private reporter: CrashReporter | undefined

  initialize(reporter = createCrashReporter()): void {
    this.reporter = reporter
  }

  /** @param type the global handler that caught the error */
  recordError(error: unknown, type: string, stack = error instanceof Error ? (error.stack ?? '') : ''): void {
    const key = `${error}\n${stack}`
    if (this.reportedErrors.has(key)) return
    this.reportedErrors.add(key)
    this.reporter?.setCustomKey('type', type)
    this.reporter?.record(error, stack)
  }

  /**
   * Adds the signed-in user to all reports. Right after sign-in, that's only the id, because the profile isn't stored
   * yet.
   */
  setCrashlyticsUserInfo(): void {
    const { id, email, userPhone, username } = locator.find(StorageService).getUserInfoData()
    if (!this.reporter || id === undefined) return
    this.reporter.setUserIdentifier(id)
    if (email) this.reporter.setCustomKey('user_email', email)
    else if (userPhone) this.reporter.setCustomKey('user_phone', userPhone)
    else this.reporter.setCustomKey('unLogin', '')
    if (username) this.reporter.setCustomKey('user_name', username)
  }

  clearFirebaseCrashlytics(): void {
    this.reporter?.setUserIdentifier('')
    for (const key of ['user_email', 'user_name', 'user_phone']) this.reporter?.setCustomKey(key, '')
  }
}

export const FirebaseCrashlyticsTools = new CrashTools()

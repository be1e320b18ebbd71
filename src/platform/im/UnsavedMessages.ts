import type { ImMessage } from './ImClient'

/**
 * What the user has just sent, until it is in the database. That takes a moment, in which the phone may stop the app;
 * this storage takes it at once.
 */
export class UnsavedMessages {
  private readonly prefix: string

  constructor(
    userId: string,
    private readonly storage: Storage | undefined,
  ) {
    this.prefix = `zorvi-im-unsaved-${userId}-`
  }

  put(message: ImMessage): void {
    try {
      this.storage?.setItem(this.prefix + message.id, JSON.stringify(message))
    } catch {
      // It is full. The database has room of its own.
    }
  }

  remove(id: string): void {
    this.storage?.removeItem(this.prefix + id)
  }

  /** Left over from a tab that was stopped, or on its way in another one. */
  all(): ImMessage[] {
    const keys = Object.keys(this.storage ?? {}).filter((key) => key.startsWith(this.prefix))
    const messages = keys.flatMap<ImMessage>((key) => JSON.parse(this.storage?.getItem(key) ?? '[]'))
    return messages.sort((one, other) => one.serverTime - other.serverTime)
  }
}

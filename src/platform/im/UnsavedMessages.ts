import type { ImMessage } from './ImClient'

/**
 * Keeps messages in localStorage until they are in the database. Writing to IndexedDB takes a moment, in which the
 * phone may kill the app, whereas localStorage is synchronous.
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
      // localStorage is full, but IndexedDB has a separate quota.
    }
  }

  remove(id: string): void {
    this.storage?.removeItem(this.prefix + id)
  }

  /** Messages from a tab that was killed, or that another tab is just saving. Oldest first. */
  all(): ImMessage[] {
    const keys = Object.keys(this.storage ?? {}).filter((key) => key.startsWith(this.prefix))
    const messages = keys.flatMap<ImMessage>((key) => JSON.parse(this.storage?.getItem(key) ?? '[]'))
    return messages.sort((one, other) => one.serverTime - other.serverTime)
  }
}

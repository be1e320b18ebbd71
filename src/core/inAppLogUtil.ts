import { observable, runInAction } from 'mobx'

/** The log page has a CSS class for each level. */
export type LogLevel = 'info' | 'warning' | 'error'

export interface LogEntry {
  readonly message: string
  readonly level: LogLevel
  readonly time: Date
}

const maxEntries = 1000

/**
 * The app's log: the newest entries, in memory only. Never log tokens, keys or passwords. Each change creates a new
 * array, so arrays that were read before don't change.
 */
class InAppLog {
  private readonly entries = observable.box<readonly LogEntry[]>([], { deep: false })

  get logs(): readonly LogEntry[] {
    return this.entries.get()
  }

  addLog(message: string, level: LogLevel): void {
    const entry = { message, level, time: new Date() }
    runInAction(() => this.entries.set([...this.logs.slice(1 - maxEntries), entry]))
  }

  logInfo(message: string): void {
    this.addLog(message, 'info')
  }

  logWarning(message: string): void {
    this.addLog(message, 'warning')
  }

  logError(message: string): void {
    this.addLog(message, 'error')
  }

  logAgora(message: string): void {
    this.addLog(message, 'error')
  }

  clearLogs(): void {
    runInAction(() => this.entries.set([]))
  }
}

export const inAppLogUtil = new InAppLog()

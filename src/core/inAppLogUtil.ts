import { observable, runInAction } from 'mobx'

/** In this order the log page colours its rows. */
export type LogLevel = 'info' | 'warning' | 'error'

export interface LogEntry {
  readonly message: string
  readonly level: LogLevel
  readonly time: Date
}

const maxEntries = 1000

/**
 * The newest entries of the app's own diary, in memory only. Never hand it a token, a key or a password.
 * Every change replaces the list: what somebody has read stays as it was.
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

import { EventSink } from '../telemetry/EventSink'

/** Where the errors on people's phones are gathered. */
export interface CrashReporter {
  record(error: unknown, stack: string): void
  /** Goes with every later report. */
  setCustomKey(key: string, value: string): void
  setUserIdentifier(id: string): void
}

/** Undefined when the settings name no service. */
export function createCrashReporter(): CrashReporter | undefined {
  const sink = EventSink.fromSettings()
  if (!sink) return undefined
  const keys: Record<string, string> = {}
  let user = ''
  return {
    record: (error, stack) => sink.send('crashes', String(error), { stack, user, keys }),
    setCustomKey: (key, value) => {
      keys[key] = value
    },
    setUserIdentifier: (id) => {
      user = id
    },
  }
}

import { FakeTelemetry } from '../telemetry/FakeTelemetry'

/** The crash reporting service. */
export interface CrashReporter {
  record(error: unknown, stack: string): void
  /** Added to every later report. */
  setCustomKey(key: string, value: string): void
  setUserIdentifier(id: string): void
}

/** Undefined if no service is configured. */
export function createCrashReporter(): CrashReporter | undefined {
  const sink = FakeTelemetry.fromEnvironment()
  if (!sink) return undefined
  const keys: Record<string, string> = {}
  let userId = ''
  return {
    record: (error, stack) => sink.send('crashes', String(error), { stack, user: userId, keys }),
    setCustomKey: (key, value) => {
      keys[key] = value
    },
    setUserIdentifier: (id) => {
      userId = id
    },
  }
}

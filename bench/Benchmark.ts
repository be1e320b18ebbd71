import type { BrowserContext, BrowserContextOptions } from '@playwright/test'
import type { DemoBackend } from '../e2e/DemoBackend'

export interface Measurement {
  /** Up to 52 characters fit into the table. */
  name: string
  value: number
  unit: 'kB' | 'ms' | 'fps' | '×' | '%' | 'frames'
  /** The highest acceptable value. */
  limit?: number
}

/** Exported as `benchmark` by each file `bench/<topic>.bench.ts`. */
export type Benchmark = (environment: {
  demoBackend: DemoBackend
  /** Opens a new browser profile, which has never seen the app. */
  newContext(options?: BrowserContextOptions): Promise<BrowserContext>
}) => Promise<Measurement[]>

import type { BrowserContext, BrowserContextOptions } from '@playwright/test'
import type { DemoBackend } from '../e2e/DemoBackend'

export interface Measurement {
  /** What was measured, as a person would say it. */
  name: string
  value: number
  unit: 'kB' | 'ms' | 'fps' | '×' | '%' | 'frames'
  /** Where it begins to hurt. */
  limit?: number
}

/** What a file bench/<subject>.bench.ts exports as `benchmark`. */
export type Benchmark = (place: {
  demoBackend: DemoBackend
  /** A browser that has never seen the app. */
  newContext(options?: BrowserContextOptions): Promise<BrowserContext>
}) => Promise<Measurement[]>

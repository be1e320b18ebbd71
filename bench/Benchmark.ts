import type { BrowserContext, BrowserContextOptions } from '@playwright/test'
import type { StandIn } from '../e2e/StandIn'

export interface Figure {
  /** What was measured, as a person would say it. */
  name: string
  value: number
  unit: 'kB' | 'ms' | 'fps' | '×' | '%' | 'frames'
  /** Where it begins to hurt. */
  limit?: number
}

/** What a file bench/<subject>.bench.ts exports as `benchmark`. */
export type Benchmark = (place: {
  standIn: StandIn
  /** A browser that has never seen the app. */
  newPhone(options?: BrowserContextOptions): Promise<BrowserContext>
}) => Promise<Figure[]>

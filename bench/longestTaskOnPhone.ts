import type { Page } from '@playwright/test'
import { type TraceEvent, traceWhile } from '../e2e/traceWhile'
import { hostCpu } from './hostCpu'

/**
 * CPU time of the longest task during `action`, in ms on a phone. Other load on the machine doesn't matter. Major
 * garbage collections don't count, because they can hit any task. Covers all pages of the browser, so the others must
 * be idle. The page must not be throttled, because throttling also makes waiting longer.
 */
export async function longestTaskOnPhone(page: Page, action: () => Promise<unknown>): Promise<number> {
  const events = await traceWhile(page, ['toplevel', 'v8'], action)
  const rendererThreads = events.flatMap(({ args, pid, tid }) =>
    args.name === 'CrRendererMain' ? `${pid} ${tid}` : [],
  )
  const eventsNamed = (...names: string[]) =>
    events.filter(({ name, pid, tid }) => names.includes(name) && rendererThreads.includes(`${pid} ${tid}`))
  const collections = eventsNamed('MajorGC', 'V8.GCIncrementalMarking')
  // Garbage collection mostly runs in tasks of its own.
  const tasks = eventsNamed('ThreadControllerImpl::RunTask').filter(
    ({ args }) => !args.src_file?.includes('/heap/'),
  )
  const cpuTimes = tasks.map((task) => {
    const taskEnd = task.ts + (task.dur ?? 0)
    const isInTask = ({ pid, ts }: TraceEvent) => pid === task.pid && ts >= task.ts && ts < taskEnd
    return collections
      .filter(isInTask)
      .reduce((remaining, collection) => remaining - cpuMicroseconds(collection), cpuMicroseconds(task))
  })
  return (cpuTimes.reduce((longest, time) => Math.max(longest, time), 0) / 1000) * hostCpu.speedOverPhone
}

/** Capped at the task's duration, because the CPU clock jumps ahead on some machines. */
const cpuMicroseconds = ({ dur = 0, tdur = 0 }: TraceEvent) => Math.min(dur, tdur)

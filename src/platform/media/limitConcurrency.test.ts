/*
 * Records how many tasks run at each start, including after a rejection.
 */
import { expect, test } from 'vitest'
import { limitConcurrency } from './limitConcurrency'

test('runs at most two tasks at a time, and continues after one that fails', async () => {
  const runLimited = limitConcurrency(2)
  const runningCounts: number[] = []
  let running = 0
  const run = (name: string) =>
    runLimited(async () => {
      runningCounts.push(++running)
      await new Promise((resolve) => setTimeout(resolve))
      running--
      if (name === 'damaged') throw new Error(name)
    })
  const results = await Promise.allSettled(['a', 'damaged', 'b', 'c', 'd'].map(run))
  // `a` starts alone; `b`, `c` and `d` each start after another task ends, so the count drops to 1
  // and returns to 2.
  expect(runningCounts).toEqual([1, 2, 2, 2, 2])
  expect(results.filter(({ status }) => status === 'fulfilled')).toHaveLength(4)
})

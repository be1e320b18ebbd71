/*
 * Runs a small script in a real worker and checks how each job ends when an earlier one crashes
 * it.
 */
import { expect, test, vi } from 'vitest'
import { WorkerThread } from './WorkerThread'

test('after a crash, pending jobs are rejected and the next one starts a new worker', async () => {
  vi.spyOn(console, 'error').mockReturnValueOnce()
  const script = `import { parentPort } from 'node:worker_threads'
    parentPort.on('message', ({ id, text }) => {
      if (text === 'break') throw new Error('Expected by the test')
      if (text === 'fail') parentPort.postMessage({ id, error: 'Too hard' })
      else parentPort.postMessage({ id, made: text.toUpperCase() })
    })`
  const worker = new WorkerThread<{ text: string }, string>(
    new URL(`data:text/javascript,${encodeURIComponent(script)}`),
  )
  // All four jobs are posted before the first answer, so "b" is still waiting behind "break" when
  // the worker exits, and is rejected with it.
  const outcomes = await Promise.allSettled(['a', 'fail', 'break', 'b'].map((text) => worker.run({ text })))
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'rejected', 'rejected'])
  expect(await worker.run({ text: 'c' })).toBe('C')
  worker.close()
})
